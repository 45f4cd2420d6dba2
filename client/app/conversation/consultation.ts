import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { liveTime } from '@app/data/clock';
import { Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { MailLink } from '@app/kit/mail-link';
import { BusyDirective } from '@app/kit/busy';
import { confirmation } from '@app/kit/modal/confirmation';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { errorToast, userAction } from '@app/services/user-action';
import type { PlatformError } from '@model/ddp/messages';
import type { ConsultationProposal, Question } from '@model/records/question';
import type { ConsultationDate } from '@model/records/video-meeting';
import {
  agreedProposal,
  callOf,
  isCallProven,
  isTimed,
  ratedAnswer,
  standingProposal,
} from '@model/rules/calls';
import { callNotice } from './call-notice';
import { ConsultationDetails } from './consultation-details';
import { VideoSchedulerComponent } from './patient/video-scheduler';

@Component({
  selector: 'consultation',
  template: `
    @let agreed = agreedProposal();
    @if (!isStanding()) {
      <p class="muted">{{ 'Orele propuse aici nu mai sunt valabile.' | i18n }}</p>
    } @else if (notice(); as text) {
      <div class="ui warning message">{{ text | i18n }}</div>
    } @else if (agreed && (isOwn() || role() !== 'doctor')) {
      <consultation-details [request]="question().remoteConsultation" [proposal]="agreed" />
      @if (isUnproven()) {
        <p>
          {{ 'Dacă consultația nu a avut loc, te rugăm să contactezi echipa de asistență clienți.' | i18n }}
        </p>
      }
    } @else if (agreed) {
      <p>
        {{ 'Ora stabilită de pacient cu acest doctor' | i18n }}:
        <b>{{ agreed.finalConsultationDate! | consultationTime }}</b>
      </p>
    } @else if (role() === 'doctor') {
      <p>
        {{
          (isOwn() ? 'Date de programare propuse de tine' : 'Date de programare propuse de alt doctor')
            | i18n
        }}:
      </p>
      <ul>
        @for (date of proposal().consultationDates; track $index) {
          <li>{{ date | consultationTime }}</li>
        }
      </ul>
    } @else if (isDoctorDeactivated()) {
      <div class="ui warning message">
        {{ 'Doctorul nu poate ține consultația. Căutăm alt doctor și te anunțăm.' | i18n }}
      </div>
    } @else {
      <video-scheduler
        [consultationDates]="proposal().consultationDates"
        [inert]="onConfirmFinalConsultationDate.isBusy()"
        (onDateSelected)="consultationConfirmationError.set(undefined)"
      />
      <button
        type="button"
        class="ui primary button"
        [busy]="onConfirmFinalConsultationDate"
        [disabled]="!selectedDate()"
        (click)="sendFinalConsultationDate()"
      >
        {{ 'Confirmă consultația' | i18n }}
      </button>
      <div role="status">
        @if (selectedDate() && !onConfirmFinalConsultationDate.isBusy()) {
          <p class="muted">{{ 'Ora nu este rezervată până nu o confirmi.' | i18n }}</p>
        }
      </div>
      @if (consultationConfirmationError(); as refusal) {
        <div class="ui error message" role="alert">
          <b class="header">{{ 'Eroare' | i18n }}</b>
          @if (refusal.error === 'Interval already booked') {
            {{ 'Doctorul are deja o consultație la această oră.' | i18n }}
          } @else {
            {{
              'Consultația nu a putut fi confirmată. Te rugăm să încerci din nou. Dacă eroarea persistă, scrie-ne la'
                | i18n
            }}
            <mail-link />.
          }
        </div>
      }
    }
  `,
  styles: `
    .button,
    consultation-details + p {
      margin-top: 0.75rem;
    }
    [role='status'] > p {
      margin-top: 0.5rem;
    }
  `,
  imports: [
    MailLink,
    BusyDirective,
    ConsultationDetails,
    ConsultationTimePipe,
    TranslatePipe,
    VideoSchedulerComponent,
  ],
  providers: [ConsultationTimePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Consultation {
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly accounts = inject(Accounts);
  protected readonly role = this.accounts.role;
  private readonly confirm = confirmation();
  private readonly destroyRef = inject(DestroyRef);
  private readonly showError = errorToast('Consultația nu a fost confirmată.');
  private readonly translate = inject(TranslateService);
  private readonly consultationTime = inject(ConsultationTimePipe);
  private readonly scheduler = viewChild(VideoSchedulerComponent);

  readonly question = input.required<Question>();
  readonly proposal = input.required<ConsultationProposal>();

  private readonly now = liveTime();
  private readonly standing = computed(() => standingProposal(this.question()));
  protected readonly isStanding = computed(() => this.standing()?.remoteConsultation === this.proposal());
  protected readonly agreedProposal = computed(() => agreedProposal(this.question()));
  protected readonly notice = computed(() =>
    callNotice(this.question(), this.now(), this.role() === 'doctor'),
  );
  protected readonly isDoctorDeactivated = computed(
    () => Users.get(this.standing()?.doctorId)?.doctorProfile?.verified === false,
  );
  /** True for patients after a consultation, until a doctor answers or the patient gives a positive rating. */
  protected readonly isUnproven = computed(() => {
    const question = this.question();
    const call = callOf(question, this.now());
    if (this.role() !== 'patient' || call?.stage !== 'held' || !isTimed(call)) return false;
    const { feedback } = question.answers?.[ratedAnswer(question, this.now())] ?? {};
    return !isCallProven(question, call) && feedback?.thumbsUpOrDown !== 'up';
  });
  protected readonly isOwn = computed(() => this.standing()?.doctorId === this.accounts.userId());

  protected readonly selectedDate = computed(() => this.scheduler()?.selectedDate());
  protected readonly consultationConfirmationError = linkedSignal<
    unknown,
    Partial<PlatformError> | undefined
  >({
    source: () => this.scheduler()?.times(),
    computation: () => undefined,
  });

  protected async sendFinalConsultationDate(): Promise<void> {
    this.consultationConfirmationError.set(undefined);
    const selectedDate = this.selectedDate()!;
    const isSure = await this.confirm({
      title: this.translate.instant('Confirmă data pentru consultație'),
      text: `${this.translate.instant('Ești sigur că vrei să confirmi această dată')}?`,
      strong: this.consultationTime.transform(selectedDate),
      yes: this.translate.instant('Confirmă'),
      no: this.translate.instant('Modific'),
      yesFirst: true,
    });
    if (isSure) await this.onConfirmFinalConsultationDate(selectedDate);
  }

  protected readonly onConfirmFinalConsultationDate = userAction(
    async (selectedDate: ConsultationDate) => {
      const { _id: questionId } = this.question();
      await this.connection.call('sendFinalConsultationDate', questionId, selectedDate);
      this.analytics.segmentTrack('Send Final Consultation Date (Patient)', { questionId, selectedDate });
    },
    (refusal) => {
      if (this.destroyRef.destroyed) this.showError(refusal);
      else this.consultationConfirmationError.set(refusal);
    },
  );
}
