/*
 * Shows a doctor the patient's feedback on one answer, selected by a question and an index into
 * its answers. The computed signals build on each other: the answer gives the feedback, which
 * gives the text and, if no stored testimonial matches, a testimonial made on the spot. The thumb
 * and the text are approved separately, so either can appear alone. The testimonial controls need
 * an approved text, a thumb up and an answer by the signed-in doctor.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { TestimonialImage } from '@app/doctor-profile/testimonial-image';
import { TestimonialSwitch } from '@app/doctor-profile/testimonial-switch';
import type { DoctorTestimonial } from '@model/records/doctor-profile';
import type { Question } from '@model/records/question';

@Component({
  selector: 'doctor-feedback',
  template: `
    @let isThankYou = feedback().thumbsUpOrDown === 'up';
    @if (feedback().thumbApproved) {
      <div class="rating">
        <strong>Aprecierea utilizatorului</strong>
        <i
          class="large thumbs {{ feedback().thumbsUpOrDown }} icon"
          role="img"
          [attr.aria-label]="isThankYou ? 'Mulțumit' : 'Nemulțumit'"
        ></i>
      </div>
    }
    @if (feedback().approved && text()) {
      <p class="as-written">{{ text() }}</p>
      @if (!isThankYou) {
        <p class="muted"><i class="eye slash icon" aria-hidden="true"></i> Acest mesaj este confidențial</p>
      } @else if (feedback().nickname; as nickname) {
        <p>—{{ nickname }}</p>
      }
      @if (isThankYou && isOwn()) {
        <testimonial-switch
          [testimonial]="testimonial()"
          [texts]="['Testimonial afișat în profil', 'Testimonial ascuns din profil']"
        />
        <a class="ui basic primary button" routerLink="/profile/doctor-feedbacks">
          <i class="star icon" aria-hidden="true"></i> Vezi toate testimonialele ({{ testimonials().length }})
        </a>
        <testimonial-image
          origin="din întrebare ({{ question()._id }})"
          [questionId]="question()._id"
          [image]="testimonial().feedbackImage"
          [text]="text()!"
        />
      }
    }
  `,
  styleUrl: '../feedback.css',
  imports: [RouterLink, TestimonialImage, TestimonialSwitch],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorFeedback {
  private readonly accounts = inject(Accounts);

  readonly question = input.required<Question>();
  readonly answerIndex = input.required<number>();

  /**
   * Undefined if the question has no answers or the index is out of range. The signals below cope
   * with that through `?.` and the empty object in `feedback`.
   */
  private readonly answer = computed(() => this.question().answers?.[this.answerIndex()]);
  protected readonly feedback = computed(() => this.answer()?.feedback ?? {});
  protected readonly isOwn = computed(() => this.answer()?.doctorId === this.accounts.userId());
  /**
   * Uses `||` rather than `??`, so an empty enchanted text also falls back to the patient's own
   * words.
   */
  protected readonly text = computed(
    () => this.feedback().enchantedFeedbackText || this.feedback().userFeedbackText,
  );
  protected readonly testimonials = computed(() => this.accounts.user()?.doctorProfile?.feedbacks ?? []);
  /**
   * The stored testimonial is preferred, because it holds what the profile currently contains for
   * this answer, such as its image. Without one, the feedback itself serves as the testimonial.
   */
  protected readonly testimonial = computed((): DoctorTestimonial => {
    const place = { questionId: this.question()._id, answerIndex: this.answerIndex() };
    // Both parts must match, because one question can have several answers: feedback on answer 0
    // must not pick up the testimonial of answer 1.
    const isHere = ({ questionId, answerIndex }: DoctorTestimonial) =>
      questionId === place.questionId && answerIndex === place.answerIndex;
    // `place` is spread last, so its question id and index win over fields of the same name in the
    // feedback.
    return this.testimonials().find(isHere) ?? { ...this.feedback(), ...place };
  });
}
