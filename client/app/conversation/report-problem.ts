/*
 * Lets a user describe a problem with a question and sends the description to the server. Opening
 * the dialog sets the question first, because the draft's key is computed from it, and then fills
 * the field from that draft. From then on the text is kept as a draft, until a successful send
 * removes it and hides the dialog.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { MailLink } from '@app/kit/mail-link';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { Drafts, keepDraft } from '@app/services/drafts';
import { userAction } from '@app/services/user-action';
import { GENERAL_EMAIL, SUPPORT_EMAIL, SUPPORT_PHONE } from '@model/deployment';
import type { Question } from '@model/records/question';

@Component({
  selector: 'report-problem',
  templateUrl: './report-problem.html',
  styles: `
    table {
      border-collapse: collapse;
    }
    caption {
      padding-bottom: 0.25rem;
      text-align: left;
    }
    :is(th, td) {
      padding: 0.25rem 1rem 0.25rem 0;
      text-align: left;
      vertical-align: top;
    }
    td {
      overflow-wrap: anywhere;
    }
    @media (min-width: 768px) {
      caption {
        white-space: nowrap;
      }
    }
    @media (max-width: 767px) {
      tr {
        display: grid;
        grid-template-columns: 6rem minmax(0, 1fr);
      }
      td {
        padding-right: 0;
      }
      td:last-child {
        grid-column: 2;
        padding-block: 0;
        color: var(--muted);
      }
    }
  `,
  imports: [BusyDirective, FormField, FormsModule, MailLink, TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReportProblemComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly drafts = inject(Drafts);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  readonly reportProblemModal = viewChild.required(KvModalComponent);

  protected readonly generalEmail = GENERAL_EMAIL;
  protected readonly supportEmail = SUPPORT_EMAIL;
  protected readonly supportPhone = SUPPORT_PHONE;

  private readonly question = signal<Question | undefined>(undefined);
  protected readonly isPatient = signal(false);
  protected readonly problemDescription = signal('');
  /** A conversation has one draft, because the page of an earlier question usually redirects to the latest question. */
  private readonly draftKey = computed(() => {
    // The default applies when baseId is undefined: question "A" without one gives "A-report", and
    // a later question "B" with baseId "A" gives the same key.
    const { _id, baseId = _id } = this.question() ?? {};
    return `${baseId}-report`;
  });

  constructor() {
    // Before the first open() there is no question to file a text under, so this returns undefined
    // instead of an empty draft.
    const draft = () => (this.question() ? { text: this.problemDescription() } : undefined);
    // Save without a delay, because other report dialogs on the page read this draft when they open.
    keepDraft(this.draftKey, draft, 0);
  }

  open(question: Question, isPatient = false): void {
    this.question.set(question);
    this.isPatient.set(isPatient);
    // Replaces whatever an earlier opening left in the field. This happens before show(), so the
    // dialog appears with its text in place.
    this.problemDescription.set(this.savedText());
    this.reportProblemModal().show();
  }

  private savedText(): string {
    const { text } = this.drafts.read<{ text: string }>(this.draftKey()) ?? {};
    // The type argument of read() isn't checked at run time, so a stored value of another type is
    // treated as no text.
    return typeof text === 'string' ? text : '';
  }

  /**
   * A rejected call ends the first function before the draft is removed or the dialog is hidden,
   * so the text is still there for another try.
   */
  protected readonly sendProblemReport = userAction(
    async () => {
      // Taken before the await, because the field can change during the call. Both comparisons
      // below need the text that was really sent.
      const description = this.problemDescription();
      await this.connection.call('reportProblem', this.question()!._id, description);
      this.toasts.success(
        this.translate.instant('Echipa Kelvora va investiga problema: ') + description,
        this.translate.instant('Mesajul a fost trimis'),
      );
      // Keep text that was typed while the message was being sent, also in another dialog or tab.
      if (this.savedText() === description) this.drafts.remove(this.draftKey());
      // This looks at the dialog's own field, not at the draft: if "No sound" was sent and the
      // field now says "No sound at all", the dialog stays open.
      if (this.problemDescription() === description) this.reportProblemModal().hide();
    },
    ({ reason }) =>
      this.toasts.error(
        this.translate.instant(reason ?? 'Te rugăm să încerci din nou.'),
        this.translate.instant('Eroare le trimitere!'),
        { timeOut: 0 },
      ),
  );
}
