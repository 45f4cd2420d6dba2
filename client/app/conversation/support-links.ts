/*
 * Offers at most one way to get help with the displayed question. The store's support case comes
 * first and leads to the help page if support chat is available, or else to the report dialog,
 * opened for a patient. Only without that case can the problem report appear, which opens the same
 * dialog with its patient flag left at false.
 */
import { ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ConversationStore } from './conversation-store';
import { ReportProblemComponent } from './report-problem';

@Component({
  selector: 'support-links',
  template: `
    @if (store.shows('support')) {
      <span class="question">{{ 'Ai o problemă cu Kelvora?' | i18n }}</span>&ngsp;
      @if (store.supportChat()) {
        <a
          class="roomy-link"
          routerLink="/help"
          [queryParams]="{ baseId: store.questionId }"
          [title]="'Asistență clienți' | i18n"
        >
          <i class="question circle outline icon" aria-hidden="true"></i>
          {{ 'Ajutor / asistență clienți' | i18n }}
        </a>
      } @else {
        <button
          type="button"
          class="plain-button link roomy-link"
          [title]="'Asistență clienți' | i18n"
          (click)="reportProblem().open(store.question(), true)"
        >
          <i class="heart outline icon" aria-hidden="true"></i> {{ 'Contactează asistență clienți' | i18n }}
        </button>
      }
    } @else if (store.shows('problemReport')) {
      <span class="question">{{ 'Întâmpini dificultăți cu această întrebare?' | i18n }}</span>&ngsp;
      <button
        type="button"
        class="plain-button link roomy-link"
        [title]="'Raportează problemă' | i18n"
        (click)="reportProblem().open(store.question())"
      >
        <i class="heart outline icon" aria-hidden="true"></i> {{ 'Raportează problemă' | i18n }}
      </button>
    }
    <report-problem />
  `,
  styleUrl: './patient/patient-panel.css',
  styles: `
    .question {
      display: inline-block;
    }
  `,
  host: { class: 'not-printed' },
  imports: [ReportProblemComponent, RouterLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SupportLinks {
  protected readonly store = inject(ConversationStore);
  protected readonly reportProblem = viewChild.required(ReportProblemComponent);
}
