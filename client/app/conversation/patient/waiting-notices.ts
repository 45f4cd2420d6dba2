/*
 * Tells a patient whose paid question has no answer yet how the answer will be announced and how
 * long it may take. `isWaiting` decides whether anything is shown at all. The estimate comes from
 * a server method for questions to the dynamic doctor, and otherwise from the response time of the
 * assigned doctor.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { Users } from '@app/data/collections';
import { methodResource } from '@app/data/method-resource';
import { defaultResponseTime } from '@app/services/dynamic-response-time';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import type { Question } from '@model/records/question';
import { paymentIsSuccessful } from '@model/rules/payments';
import { calculateResponseTimeEstimate } from '@model/rules/response-time';
import { dynamicDoctor } from '@model/tables/pseudo-doctors';
import { answerNotice } from './answer-notice';
import { SmsPrompt } from './sms-prompt';

/**
 * Also serves as a marker: `getsMail` compares the notice with this exact text to decide whether
 * the address follows it. Both places must therefore use this constant.
 */
const byMail = 'Te vom anunța pe email tău când primești răspuns:';

@Component({
  selector: 'waiting-notices',
  template: `
    @if (isWaiting()) {
      @if (!user()?.patientProfile?.phone) {
        <sms-prompt [isConsultation]="!!question().remoteConsultation" />
      }
      @if (!question().isVideoMeeting) {
        <div class="ui info message">
          <p>
            {{ notice() | i18n }}
            @if (getsMail()) {
              <b>{{ user()?.emails?.[0]?.address || '-' }}</b>
            }
          </p>
          @if (!question().type?.isForVirtualPractice) {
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
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .ui.message,
    sms-prompt {
      margin: 1rem 0 0;
      overflow-wrap: anywhere;
    }
  `,
  imports: [TranslatePipe, SmsPrompt],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WaitingNotices {
  protected readonly user = inject(Accounts).user;
  private readonly role = inject(Accounts).role;

  readonly question = input.required<Question>();

  /**
   * A missing list of answers counts like an empty one. The check of the role hides the notices
   * from a doctor who views the same question.
   */
  protected readonly isWaiting = computed(() => {
    const { answers, noAnswerNeeded } = this.question();
    return (
      !answers?.length && !noAnswerNeeded && this.role() === 'patient' && paymentIsSuccessful(this.question())
    );
  });

  protected readonly notice = computed(() => answerNotice(this.user(), byMail));
  protected readonly getsMail = computed(() => this.notice() === byMail);

  private readonly dynamicEstimate = methodResource(
    'getDynamicQuestionsSettingsResponseTimeByCategory',
    () => {
      const { chosenDoctor, preference } = this.question();
      // Null holds back the server call, which is needed only while a question to the dynamic
      // doctor is waiting.
      return this.isWaiting() && chosenDoctor === dynamicDoctor._id ? [preference ?? ''] : null;
    },
  );
  protected readonly estimate = computed(() => {
    const { assignedDoctors, chosenDoctor } = this.question();
    // Takes the first assigned doctor. If there is none, or the record hasn't loaded, the empty
    // object leaves `activity` undefined and there is no estimate.
    const { activity, badges } = Users.get(assignedDoctors?.[0]?.doctorId)?.doctorProfile ?? {};
    // Undefined makes the template call the doctor new, so a `helped` of 0 gives no estimate. The
    // check comes first and thus applies to questions for the dynamic doctor as well.
    if (!activity?.helped) return undefined;
    // The default fills in while the server has given no value, so this case never shows the time
    // as unknown.
    if (chosenDoctor === dynamicDoctor._id) return this.dynamicEstimate.value() || defaultResponseTime;
    return calculateResponseTimeEstimate(badges?.fastResponses?.meanResponseTime).human;
  });
}
