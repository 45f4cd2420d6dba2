import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { TestimonialImage } from '@app/doctor-profile/testimonial-image';
import { KvSwitchDirective } from '@app/kit/switch';
import { storedChoice } from '@app/services/stored-choice';
import type { Question } from '@model/records/question';

/** What a doctor reads of a patient's opinion, and makes of a thank-you. */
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
        <div class="ui toggle checkbox">
          <input
            [id]="'testimonial-' + question()._id"
            [kvSwitch]="isShown.value()"
            (change)="toggleDisplayFeedback()"
          />
          <label [for]="'testimonial-' + question()._id">
            {{ isShown.value() ? 'Testimonial afișat în profil' : 'Testimonial ascuns din profil' }}
          </label>
        </div>
        <a class="ui basic primary button" routerLink="/profile/doctor-feedbacks">
          <i class="star icon" aria-hidden="true"></i> Vezi toate testimonialele ({{ testimonialCount() }})
        </a>
        <testimonial-image
          origin="din întrebare ({{ question()._id }})"
          [questionId]="question()._id"
          [image]="feedback().feedbackImage"
          [text]="text()!"
        />
      }
    }
  `,
  styleUrl: '../feedback.css',
  imports: [RouterLink, KvSwitchDirective, TestimonialImage],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorFeedback {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);

  readonly question = input.required<Question>();

  protected readonly feedback = computed(() => this.question().answers?.[0]?.feedback ?? {});
  /** A colleague's thank-you is only read. */
  protected readonly isOwn = computed(
    () => this.question().answers?.[0]?.doctorId === this.accounts.userId(),
  );
  protected readonly text = computed(
    () => this.feedback().enchantedFeedbackText || this.feedback().userFeedbackText,
  );
  protected readonly testimonialCount = computed(
    () => this.accounts.user()?.doctorProfile?.feedbacks?.length ?? 0,
  );
  protected readonly isShown = storedChoice(
    () => !!this.feedback().visibleToAll,
    'Afișarea testimonialului nu a putut fi schimbată.',
  );

  protected toggleDisplayFeedback(): void {
    const isShown = !this.isShown.value();
    const saving = this.connection.call(
      'displayFeedbackInDoctorProfile',
      this.question()._id,
      this.accounts.userId()!,
      isShown,
      0,
    );
    void this.isShown.save(isShown, saving);
  }
}
