/*
 * Draws a switch that shows or hides one testimonial for everybody. The switch displays an
 * optimistic value: a toggle hands the new state to it together with the running server call.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { KvSwitchDirective } from '@app/kit/switch';
import { optimisticValue } from '@app/services/optimistic-value';
import type { DoctorTestimonial } from '@model/records/doctor-profile';

@Component({
  selector: 'testimonial-switch',
  template: `
    <input [id]="id()" [kvSwitch]="isShown.value()" (change)="toggle()" />
    <label [for]="id()">{{ texts()[isShown.value() ? 0 : 1] }}</label>
  `,
  host: { class: 'ui toggle checkbox' },
  imports: [KvSwitchDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TestimonialSwitch {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);

  readonly testimonial = input.required<DoctorTestimonial>();
  /**
   * The label for the shown state comes first, then the one for the hidden state.
   */
  readonly texts = input.required<readonly [on: string, off: string]>();

  /**
   * Ties the label to its input. The answer index is part of it because a question can have
   * several answers: question `q1` with index 0 gives `testimonial-q1-0`.
   */
  protected readonly id = computed(() => {
    const { questionId, answerIndex } = this.testimonial();
    return `testimonial-${questionId}-${answerIndex}`;
  });
  protected readonly isShown = optimisticValue(
    () => !!this.testimonial().visibleToAll,
    'Afișarea testimonialului nu a putut fi schimbată.',
  );

  protected toggle(): void {
    const { questionId, answerIndex } = this.testimonial();
    // Must be read before `save`, which is given this new value; the server receives the wanted
    // state, not a request to flip it.
    const isShown = !this.isShown.value();
    const saving = this.connection.call(
      'displayFeedbackInDoctorProfile',
      questionId!,
      this.accounts.userId()!,
      isShown,
      answerIndex!,
    );
    void this.isShown.save(isShown, saving);
  }
}
