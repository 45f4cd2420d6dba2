/*
 * Invites the patient to leave a phone number for an SMS about the doctor's answer. The nested
 * `phone-number` component takes the number and gets `showSaved` as an input, to confirm the
 * saving with a toast.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { PhoneNumber } from '@app/profile/phone-number';

@Component({
  selector: 'sms-prompt',
  template: `
    <p>
      {{ 'Poți furniza numărul de telefon dacă dorești să primești o' | i18n }}
      <b>{{ 'notificare prin SMS' | i18n }}</b> {{ 'atunci când doctorul va răspunde la' | i18n }}
      {{ (isConsultation() ? 'cererea de consultație' : 'întrebare') | i18n }}:
    </p>
    <phone-number
      labelInside
      isForQuestion
      [label]="'Numărul de telefon personal' | i18n"
      [action]="'Salvează' | i18n"
      [onSaved]="showSaved"
    />
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      margin: 0 0 0.5rem;
    }
  `,
  imports: [TranslatePipe, PhoneNumber],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SmsPrompt {
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);

  /**
   * Changes only the wording of the prompt, between a consultation request and a question.
   */
  readonly isConsultation = input.required<boolean>();

  /**
   * An arrow function, because the template hands it over as a value and `this` must still be this
   * component when it is called. The texts are translated at that moment, not when the component
   * is created.
   */
  protected readonly showSaved = () =>
    this.toasts.success(
      this.translate.instant(
        'Numărul de telefon a fost salvat cu succes. Vei primi un SMS atunci când doctorul va răspunde la întrebare.',
      ),
      `${this.translate.instant('Număr de telefon salvat')}!`,
      { timeOut: 10_000 },
    );
}
