/*
 * Presents the form in which the patient describes the request, chooses phone or video and
 * proposes times. The form itself belongs to `ConsultationRequest`, so its values outlast this
 * component when the dialog moves to the payment step. What this class adds is derived from the
 * doctor's current offers: which phone messages apply and whether there is a kind of call to
 * choose.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { FormField } from '@app/kit/form/form-field';
import { EmotionalStateSelect } from '@app/question-wizard/emotional-state-select';
import { PatientFields } from '@app/question-wizard/patient-fields';
import { UnpaidQuestion } from '@app/question-wizard/unpaid-question';
import { TITLE_MAX_CHARS } from '@model/tables/limits';
import { ConsultationRequest } from './consultation-request';
import { ConsultationTarget } from './consultation-target';
import { ProposedTimes } from './proposed-times';

@Component({
  selector: 'request-form',
  templateUrl: './request-form.html',
  styles: `
    form {
      display: grid;
      gap: 1rem;
    }
    .field,
    .message,
    p {
      margin: 0;
    }
    .kinds {
      display: grid;
      grid-template-columns: 1fr auto 1fr;
      gap: 0.5rem;
      align-items: center;
      margin: 0;
    }
    .kinds > .field-error {
      grid-column: 1 / -1;
    }
    .kinds > .button {
      margin: 0;
    }
    ul {
      display: grid;
      gap: 0.4rem;
      margin: 0.5rem 0 0;
      padding-left: 1.25rem;
      list-style: '✓  ';
    }
  `,
  imports: [
    EmotionalStateSelect,
    FormField,
    PatientFields,
    ProposedTimes,
    ReactiveFormsModule,
    TranslatePipe,
    UnpaidQuestion,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RequestForm {
  private readonly translate = inject(TranslateService);
  protected readonly request = inject(ConsultationRequest);
  protected readonly target = inject(ConsultationTarget);

  protected readonly form = this.request.videoConsultationForm;
  protected readonly titleLimit = TITLE_MAX_CHARS;
  /**
   * The message for foreign numbers advises choosing video, so it exists only if the doctor offers
   * video. Otherwise the spread value is falsy and adds no key.
   */
  protected readonly phoneErrors = computed(() => ({
    phone: this.translate.instant('Număr de telefon invalid'),
    ...(this.target.offers().video && {
      foreignPhone: this.translate.instant(
        'Doctorul poate suna doar numere din România, ca 0712 345 678. Pentru alte numere, alege „Video”.',
      ),
    }),
  }));
  /**
   * With a kind already chosen, there is a choice only if both kinds are offered: for a doctor
   * with voice alone, a chosen 'voice' gives false. With no kind chosen, a single offer is enough,
   * so that the patient can select it again after the former kind was withdrawn.
   */
  protected readonly canSelectConsultationType = computed(() => {
    const { video, voice } = this.target.offers();
    return this.request.kind() ? !!video && !!voice : !!video || !!voice;
  });
}
