/*
 * Shows one testimonial to the doctor who received it, with its date, nickname and text, next to a
 * switch for showing it in the profile or hiding it. An image made with the text is added below,
 * but only if the testimonial has a text.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TestimonialImage } from '@app/doctor-profile/testimonial-image';
import { TestimonialSwitch } from '@app/doctor-profile/testimonial-switch';
import type { DoctorTestimonial } from '@model/records/doctor-profile';

/**
 * The image gets the enchanted text if there is one, otherwise the original. From 768px, text and
 * switch share a row in the ratio 11 to 5, and the image spans both columns. The minimum of 0 lets
 * the text column shrink below the width of its content.
 */
@Component({
  selector: 'own-testimonial',
  template: `
    @let given = testimonial();
    <div class="text">
      <time class="muted">{{ given.createdAt | date: 'dd.MM.yyyy' }}</time>
      <h2>{{ given.nickname || 'anonim' }}</h2>
      <p>{{ given.userFeedbackText }}</p>
    </div>
    <testimonial-switch [testimonial]="given" [texts]="['Afișat în profil', 'Ascuns din profil']" />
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
  imports: [DatePipe, TestimonialImage, TestimonialSwitch],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OwnTestimonial {
  readonly testimonial = input.required<DoctorTestimonial>();
}
