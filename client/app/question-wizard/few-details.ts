/*
 * Warns that a question may lack detail while its description is short but not empty; video
 * meetings and follow-ups are left out. The condition is computed from the store's question
 * signal, so the message comes and goes with it, and the wizard context decides whether the advice
 * also mentions the checklist.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { WizardContext } from './wizard-context';
import { WizardStore } from './wizard-store';

/**
 * The template's texts spell out this number themselves, so a change here has to be repeated in
 * them.
 */
const SHORT_DESCRIPTION_CHARS = 250;

/** Recommends more details if a new written question is short. */
@Component({
  selector: 'few-details',
  template: `
    @if (isShort()) {
      <div class="ui warning message">
        <b>{{ 'Prea puține detalii!' | i18n }}</b>
        {{
          (context.showsChecklist()
            ? 'Recomandăm să incluzi un minim de 250 caractere și să atingi toate punctele de la "Instrucțiuni compunere întrebare"!'
            : 'Recomandăm să incluzi un minim de 250 caractere!'
          ) | i18n
        }}
        <ng-content />
      </div>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    .message {
      margin: 0;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FewDetails {
  protected readonly context = inject(WizardContext);
  private readonly store = inject(WizardStore);
  /**
   * An empty description ends the condition early: 0 characters show nothing, 40 show the warning,
   * 400 do not.
   */
  protected readonly isShort = computed(() => {
    const { description, isVideoMeeting, isFollowUp } = this.store.question();
    return !isVideoMeeting && !isFollowUp && !!description && description.length <= SHORT_DESCRIPTION_CHARS;
  });
}
