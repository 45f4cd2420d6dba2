import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { Toasts } from '@app/kit/toast/toasts';
import { userAction } from '@app/services/user-action';
import { PhoneRegex } from '@model/tables/limits';

/** Takes the number at which a patient wants to hear of the answer by SMS. */
@Component({
  selector: 'phone-offer',
  template: `
    <form class="ui form" [formGroup]="extraInfoForm">
      <p>
        {{ 'Poți furniza numărul de telefon dacă dorești să primești o' | i18n }}
        <b>{{ 'notificare prin SMS' | i18n }}</b> {{ 'atunci când doctorul va răspunde la' | i18n }}
        {{ (isConsultation() ? 'cererea de consultație' : 'întrebare') | i18n }}:
      </p>
      <div class="phone">
        <form-field
          labelInside
          icon="phone"
          [label]="'Numărul de telefon personal' | i18n"
          [errors]="{ pattern: 'Formatul numărului de telefon nu este valid' | i18n }"
        >
          <input type="tel" formControlName="phone" autocomplete="tel" />
        </form-field>
        <button
          type="button"
          class="ui primary button"
          [class.loading]="updatePhoneNumber.isBusy()"
          [disabled]="
            extraInfoForm.invalid || !extraInfoForm.controls.phone.value || updatePhoneNumber.isBusy()
          "
          (click)="updatePhoneNumber()"
        >
          {{ 'Salvează' | i18n }}
        </button>
      </div>
    </form>
  `,
  styles: `
    p {
      margin: 0 0 0.5rem;
    }
    .phone {
      display: flex;
      gap: 0.5rem;
      align-items: start;
    }
    form-field {
      flex: 1;
      min-width: 0;
    }
  `,
  imports: [ReactiveFormsModule, TranslatePipe, FormField],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PhoneOffer {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);

  readonly isConsultation = input.required<boolean>();

  protected readonly extraInfoForm = new FormGroup({ phone: textControl(Validators.pattern(PhoneRegex)) });

  protected readonly updatePhoneNumber = userAction(async () => {
    const { phone } = this.extraInfoForm.getRawValue();
    await this.connection.call('updatePatientPhoneNumber', phone, this.accounts.userId()!, true);
    this.toasts.success(
      this.translate.instant(
        'Numărul de telefon a fost salvat cu succes. Vei primi un SMS atunci când doctorul va răspunde la întrebare.',
      ),
      `${this.translate.instant('Număr de telefon salvat')}!`,
      { timeOut: 10_000 },
    );
  });
}
