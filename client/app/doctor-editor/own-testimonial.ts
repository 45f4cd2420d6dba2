import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { TestimonialImage } from '@app/doctor-profile/testimonial-image';
import { KvSwitchDirective } from '@app/kit/switch';
import { storedChoice } from '@app/services/stored-choice';
import type { DoctorTestimonial } from '@model/records/doctor-profile';

/** One of the doctor's own testimonials. */
@Component({
  selector: 'own-testimonial',
  template: `
    @let given = testimonial();
    <div class="text">
      <time class="muted">{{ given.createdAt | date: 'dd.MM.yyyy' }}</time>
      <h2>{{ given.nickname || 'anonim' }}</h2>
      <p>{{ given.userFeedbackText }}</p>
    </div>
    <div class="ui toggle checkbox">
      <input [id]="switchId()" [kvSwitch]="isShown.value()" (change)="displayFeedback()" />
      <label [for]="switchId()">{{ isShown.value() ? 'Afișat în profil' : 'Ascuns din profil' }}</label>
    </div>
    @if (given.userFeedbackText; as text) {
      <testimonial-image
        origin="din ecranul cu toate testimonialele"
        [questionId]="given.questionId!"
        [image]="given.feedbackImage"
        [text]="given.enchantedFeedbackText || text"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 0.75rem 1.5rem;
    }
    h2 {
      margin: 0.25rem 0;
    }
    p {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
    @media (min-width: 768px) {
      :host {
        grid-template-columns: minmax(0, 11fr) minmax(12rem, 5fr);
      }
      testimonial-image {
        grid-column: 1 / -1;
      }
    }
  `,
  imports: [DatePipe, KvSwitchDirective, TestimonialImage],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OwnTestimonial {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);

  readonly testimonial = input.required<DoctorTestimonial>();
  protected readonly isShown = storedChoice(
    () => !!this.testimonial().visibleToAll,
    'Afișarea testimonialului nu a putut fi schimbată.',
  );

  protected switchId(): string {
    const { questionId, answerIndex } = this.testimonial();
    return `testimonial-${questionId}-${answerIndex}`;
  }

  protected displayFeedback(): void {
    const { questionId, answerIndex } = this.testimonial();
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
