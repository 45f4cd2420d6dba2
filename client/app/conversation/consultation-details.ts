import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { MailLink } from '@app/kit/mail-link';
import { clipboard } from '@app/kit/clipboard';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import type { ConsultationProposal, RemoteConsultation } from '@model/records/question';
import { REMOTE_CONSULTATION_BUFFER_TIME, REMOTE_CONSULTATION_REMINDER_DELTA } from '@model/tables/limits';

@Component({
  selector: 'consultation-details',
  templateUrl: './consultation-details.html',
  styles: `
    dl {
      display: grid;
      grid-template-columns: fit-content(50%) minmax(0, 1fr);
      gap: 0.25rem 0.75rem;
      margin: 0 0 1rem;
    }
    dt {
      color: var(--muted);
    }
    dd {
      margin: 0;
      font-weight: 600;
    }
    @media (max-width: 19em) {
      dl {
        display: block;
      }
    }
    .link > span {
      display: flex;
      flex-wrap: wrap;
      gap: 0.5rem;
      align-items: center;
      margin-top: 0.5rem;
    }
    .button {
      margin: 0;
    }
    ul {
      margin: 0.5rem 0 0;
      padding-left: 1.25rem;
    }
  `,
  imports: [MailLink, ConsultationTimePipe, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConsultationDetails {
  private readonly copy = clipboard();
  private readonly role = inject(Accounts).role;
  private readonly translate = inject(TranslateService);

  readonly request = input.required<RemoteConsultation | undefined>();
  readonly proposal = input.required<ConsultationProposal>();

  protected readonly bufferTime = REMOTE_CONSULTATION_BUFFER_TIME;
  protected readonly reminderDelta = REMOTE_CONSULTATION_REMINDER_DELTA;
  protected readonly isDoctor = computed(() => this.role() === 'doctor');
  protected readonly isVideo = computed(() => this.request()?.voiceOrVideo === 'video');
  protected readonly callUrl = computed(() => {
    const { doctorConsultationURL, patientConsultationURL } = this.proposal();
    return this.isDoctor() ? doctorConsultationURL : patientConsultationURL;
  });

  protected copyLink(callUrl: string): void {
    void this.copy(callUrl, this.translate.instant('Ai copiat linkul cu succes.'));
  }
}
