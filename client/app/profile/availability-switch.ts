/*
 * Shows whether a doctor is available and lets that be flipped after a confirmation step. `ask`
 * opens or closes the step, and `updateDoctorStatus` sends the opposite of the shown value and
 * closes it. The shown value is optimistic: it is based on the `doctor` input, with a choice that
 * is still being saved on top.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  signal,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { KvSwitchDirective } from '@app/kit/switch';
import { PlatformConnection } from '@app/data/platform-connection';
import type { User } from '@model/records/user';
import { takesQuestions } from '@model/rules/question-doctors';
import { optimisticValue } from '@app/services/optimistic-value';

@Component({
  selector: 'availability-switch',
  templateUrl: './availability-switch.html',
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: 0.5rem 1rem;
    }
    :host(.ui.segment) {
      padding-block: 0.625rem;
    }
    h2 {
      flex: 1 1 10rem;
      margin: 0;
    }
    p {
      flex-basis: 100%;
    }
    .buttons {
      display: flex;
      flex-wrap: wrap;
      gap: 0.5rem;
    }
    .button {
      margin: 0;
    }
  `,
  imports: [KvSwitchDirective, RouterLink],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AvailabilitySwitch {
  private readonly connection = inject(PlatformConnection);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  readonly doctor = input.required<User>();

  /**
   * Anything but 'green', including a missing status or profile, counts as unavailable.
   */
  private readonly status = optimisticValue(
    () => this.doctor().doctorProfile?.status === 'green',
    'Disponibilitatea nu a putut fi schimbată.',
  );
  protected readonly isAvailable = this.status.value;
  protected readonly takesInPractice = computed(() => takesQuestions(this.doctor().doctorProfile, true));
  /**
   * A practice counts as closed only if it is enabled and has a username while its own status is
   * off. One without a username isn't reported as closed.
   */
  protected readonly hasClosedPractice = computed(() => {
    const { enabled, username, status } = this.doctor().doctorProfile?.virtualPractice ?? {};
    return !!enabled && !!username && !status;
  });
  protected readonly confirm = signal(false);

  protected ask(confirm: boolean): void {
    this.confirm.set(confirm);
    // The controls of the new state exist only after the render that `confirm` triggers, so the
    // focus has to wait for it. The injector is passed because this method runs outside an
    // injection context.
    afterNextRender(() => this.element.querySelector<HTMLElement>('input, button')?.focus(), {
      injector: this.injector,
    });
  }

  protected updateDoctorStatus(): void {
    // Read once, before saving: `save` may change the shown value, and both the status and the
    // optimistic value must come from the same reading.
    const isAvailable = !this.isAvailable();
    const status = isAvailable ? 'green' : 'red';
    void this.status.save(
      isAvailable,
      this.connection.call('updateDoctorProfileStatus', status, this.doctor()._id),
    );
    // Closes the step without waiting for the server. The outcome is left to `status`, which also
    // has the text for a failure.
    this.ask(false);
  }
}
