/*
 * Offers a patient other doctors for the displayed question. Nothing is loaded until `open` sets
 * `isWanted`, which starts the subscription to the doctors, while the same call loads the copies
 * already sent. When both have arrived, the list shows the online doctors who take questions,
 * without those already asked.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { liveQuery } from '@app/data/collection';
import { Questions, Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { DoctorLine } from '@app/doctor-profile/doctor-line';
import { DoctorSelect } from '@app/doctor-profile/doctor-select';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { IconButton } from '@app/kit/icon-button';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import type { User } from '@model/records/user';
import { awaitsAnswer, awaitsClarification } from '@model/rules/awaited-answers';
import { doctorsOf, takesQuestions } from '@model/rules/question-doctors';
import { isSameText } from '@model/rules/same-text';
import { ConversationStore } from '../conversation-store';
import { SentCopies } from '../sent-copies';
import { SecondOpinionCheckout } from './second-opinion-checkout';

@Component({
  selector: 'second-opinion',
  templateUrl: './second-opinion.html',
  styleUrls: ['./patient-panel.css', './second-opinion.css'],
  host: { class: 'not-printed' },
  imports: [IconButton, DisplayNamePipe, DoctorLine, DoctorSelect, SecondOpinionCheckout, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SecondOpinion {
  private readonly copies = inject(SentCopies);
  protected readonly store = inject(ConversationStore);

  protected readonly selectedDoctor = signal<User | undefined>(undefined);
  readonly isCheckingOut = signal(false);

  /** True once the patient has opened the list of doctors. */
  private readonly isWanted = signal(false);
  /**
   * Null holds the subscription back until the list is wanted; the empty array then subscribes
   * without arguments.
   */
  private readonly subscription = subscribeTo('duplicateQuestionDoctors', () =>
    this.isWanted() ? [] : null,
  );
  protected readonly isLoading = computed(
    () => this.isWanted() && (!this.subscription.ready() || this.copies.isLoading()),
  );
  /**
   * Doctors of the displayed question are left out whether or not they have answered. Those of a
   * copy are left out only while it awaits an answer or a clarification, so a doctor who has
   * finished with a copy can be offered again.
   */
  private readonly askedDoctors = computed(() => {
    const question = this.store.question();
    const waiting = this.copies.others().filter((copy) => awaitsAnswer(copy) || awaitsClarification(copy));
    // The clarification of a copy has the same title, but doesn't count as a copy.
    const clarified = [...Questions.all()].filter(
      (other) => other.isFreeClarification && awaitsAnswer(other) && isSameText(other.title, question.title),
    );
    return [question, ...waiting, ...clarified].flatMap(doctorsOf);
  });
  private readonly onlineDoctors = liveQuery(
    Users,
    ({ _id, roles, doctorProfile }) =>
      roles?.includes('doctor') && takesQuestions(doctorProfile) && !this.askedDoctors().includes(_id),
  );
  /**
   * Stays empty while loading. Without the copies, `askedDoctors` would be incomplete, and a
   * doctor who already has a waiting copy could be offered for a moment.
   */
  protected readonly doctors = computed(() =>
    this.isLoading() || !this.isWanted() ? [] : this.onlineDoctors(),
  );

  protected open(): void {
    this.isWanted.set(true);
    this.copies.load();
  }
}
