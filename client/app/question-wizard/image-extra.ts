/*
 * Offers the option of attaching pictures to the question, with its price and advice on what to
 * attach. The option is bound to the store's attachImage control, while the pictures themselves
 * are in QuestionAttachments, which the nested picker fills. Switching the option off therefore
 * has to empty that second place too, which toggle does.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { Extras } from '@model/tables/extras';
import { ExtraCheckbox } from './extra-checkbox';
import { ImagePicker } from './image-picker';
import { QuestionAttachments } from './question-attachments';
import { QuestionInterpretations } from './question-interpretations';
import { WizardContext } from './wizard-context';
import { WizardStore } from './wizard-store';

@Component({
  selector: 'image-extra',
  template: `
    <extra-option
      [control]="store.form.controls.attachImage"
      [name]="
        (isPractice
          ? 'Adaugă imagini cu afecțiunea sau fișiere ce conțin investigații medicale'
          : 'Adaugă imagini cu afecțiunea'
        ) | i18n
      "
      [price]="price()"
      event="ToggleImageAttachment"
      (toggled)="toggle($event)"
    >
      @if (!interpretations.offers.tests().length) {
        <div class="ui info message">
          <b>{{ 'Este important să atașezi imagini de calitate' | i18n }}</b>
          <ul>
            <li>{{ 'Ai grijă ca imaginea să fie bine focalizată și iluminată' | i18n }}</li>
            <li>{{ 'În cazul documentelor, NU include mai mult de o pagina A4 într-o imagine' | i18n }}</li>
          </ul>
        </div>
      } @else if (!isPractice) {
        <div class="ui warning message" role="alert">
          <b>{{ 'NU include analize medicale! (doar poze cu afecțiuni)' | i18n }}</b>
          <ul>
            <li>{{ 'Doctorul nu va examina analizele atașate aici' | i18n }}</li>
            <li>
              {{ 'Bifează opțiunea de mai sus "Adaugă analize" dacă dorești să atașezi analize' | i18n }}
            </li>
          </ul>
        </div>
      }
      <image-picker fieldId="embedfileinput" />
    </extra-option>
  `,
  styleUrl: './extra-content.css',
  imports: [TranslatePipe, ExtraCheckbox, ImagePicker],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ImageExtra {
  private readonly context = inject(WizardContext);
  private readonly translate = inject(TranslateService);
  private readonly attachments = inject(QuestionAttachments);
  /**
   * The offered tests choose the advice: with none offered, tips on picture quality appear; with
   * some offered outside a practice, a warning not to attach test results here; with some offered
   * in a practice, neither.
   */
  protected readonly interpretations = inject(QuestionInterpretations);
  protected readonly store = inject(WizardStore);

  protected readonly isPractice = this.context.isPractice;
  /**
   * Empty when the context already includes the extras. Otherwise a price of 10 would give "+10
   * lei / imagine", followed by "(prima gratuită)" while the first picture is free.
   */
  protected readonly price = computed(() => {
    if (this.context.includesExtras()) return '';
    const price = `+${Extras.images.price} lei / ${this.translate.instant('imagine')}`;
    return this.context.firstImageIsFree() ? `${price} ${this.translate.instant('(prima gratuită)')}` : price;
  });

  /**
   * Only switching off has an effect here: it clears the shared list, so pictures chosen earlier
   * don't stay with a question whose option is off.
   */
  protected toggle(isOn: boolean): void {
    if (!isOn) this.attachments.images.clear();
  }
}
