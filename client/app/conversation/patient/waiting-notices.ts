import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { movingTime } from '@app/data/clock';
import { Users } from '@app/data/collections';
import { answerOf } from '@app/data/answer-of';
import { defaultResponseTime } from '@app/directory/dynamic-response-time';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import type { Question } from '@model/records/question';
import { hearsBy } from '@model/rules/hears-by';
import { paymentIsSuccessful } from '@model/rules/payments';
import { calculateResponseTimeEstimate, isOverdue } from '@model/rules/response-time';
import { DEFAULT_AUTO_RESPONSE_TIME_HOURS } from '@model/tables/limits';
import { dynamicDoctor } from '@model/tables/pseudo-doctors';
import { answerNotice } from './answer-notice';
import { PhoneOffer } from './phone-offer';

/** Tells a patient who waits for the first answer how they will hear of it, and when. */
@Component({
  selector: 'waiting-notices',
  template: `
    @if (isWaiting()) {
      @if (!question().isVideoMeeting) {
        <div class="ui info message foot-bar">
          <h2 class="header">
            {{ (question().remoteConsultation ? 'Cererea ta' : 'Întrebarea ta') | i18n }}
            {{ (question().type?.price ? 'este plătită și trimisă' : 'este trimisă') | i18n }}
          </h2>
          <p>
            {{ notice() | i18n }}
            @if (getsMail()) {
              <b>{{ user()!.emails![0]!.address }}</b>
            }
          </p>
          @if (question().type?.isForVirtualPractice) {
            <!-- Practices promise no time. -->
          } @else if (isLate()) {
            <p>{{ 'Răspunsul întârzie. Ne ocupăm să îl primești cât mai repede.' | i18n }}</p>
          } @else {
            <p>
              {{ 'Timpul de răspuns estimat este' | i18n }}
              @if (estimate(); as estimate) {
                <b>{{ estimate | i18n }}</b>.
                {{
                  'Ocazional, în funcție de disponibilitatea doctorului, acest timp poate fi mai lung.' | i18n
                }}
              } @else {
                {{ 'necunoscut, deoarece doctorul este ' | i18n }} <b>{{ 'nou' | i18n }}</b>.
              }
            </p>
          }
        </div>
      }
      <!-- Below the notice, which would cover it while it stays in sight. -->
      @if (!user()?.patientProfile?.phone) {
        <phone-offer [isConsultation]="!!question().remoteConsultation" />
      }
    }
  `,
  styles: `
    /* So that the answer's time stays in sight beside the whole thread. */
    :host {
      display: contents;
    }
    .ui.message,
    phone-offer {
      margin: 1rem 0 0;
      overflow-wrap: anywhere;
    }
    .ui.foot-bar {
      display: block;
      position: sticky;
      bottom: 0.5rem;
      /* It goes under the thread's header. */
      z-index: 1;
    }
  `,
  imports: [TranslatePipe, PhoneOffer],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WaitingNotices {
  protected readonly user = inject(Accounts).user;
  private readonly role = inject(Accounts).role;

  readonly question = input.required<Question>();

  protected readonly isWaiting = computed(() => {
    const { answers, noAnswerNeeded } = this.question();
    return (
      !answers?.length && !noAnswerNeeded && this.role() === 'patient' && paymentIsSuccessful(this.question())
    );
  });

  protected readonly getsMail = computed(() => hearsBy(this.user()) === 'email');
  protected readonly notice = computed(() =>
    answerNotice(this.user(), 'Te vom anunța pe email tău când primești răspuns:'),
  );

  private readonly now = movingTime();
  protected readonly isLate = computed(() => isOverdue(this.question(), this.now()));

  private readonly dynamicEstimate = answerOf('getDynamicQuestionsSettingsResponseTimeByCategory', () => {
    const { chosenDoctor, preference } = this.question();
    return this.isWaiting() && chosenDoctor === dynamicDoctor._id ? [preference ?? ''] : null;
  });
  /** Nothing is known of a doctor who hasn't helped anybody yet. */
  protected readonly estimate = computed(() => {
    const { assignedDoctors, chosenDoctor } = this.question();
    if (chosenDoctor === dynamicDoctor._id) return this.dynamicEstimate.value() || defaultResponseTime;
    // The platform is looking for a doctor, perhaps since one has refused.
    if (!assignedDoctors?.length) return DEFAULT_AUTO_RESPONSE_TIME_HOURS;
    const { activity, badges } = Users.get(assignedDoctors[0]?.doctorId)?.doctorProfile ?? {};
    if (!activity?.helped) return undefined;
    return calculateResponseTimeEstimate(badges?.fastResponses?.meanResponseTime).human;
  });
}
