import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { AnalyticsService } from '@app/services/analytics.service';
import { FilePicker } from '@app/services/uploads/file-picker';
import { MAX_ATTACHMENT_SIZE_MB, MAX_ATTACHMENTS, QuestionPrices } from '@model/tables/question-kinds';
import { ExtraOption } from './extra-option';
import { QuestionAttachments } from './question-attachments';
import { QuestionInterpretations } from './question-interpretations';
import { WizardTarget } from './wizard-target';
import { WrittenQuestion } from './written-question';

/** Pictures of the problem; on a practice page documents too. */
@Component({
  selector: 'image-extra',
  template: `
    <extra-option
      [control]="written.form.controls.attachImage"
      [name]="
        (isPractice
          ? 'Adaugă imagini cu afecțiunea sau fișiere ce conțin investigații medicale'
          : 'Adaugă imagini cu afecțiunea'
        ) | i18n
      "
      [price]="price()"
      (toggled)="toggle($event)"
    >
      @if (!interpretations.supportedMedicalTests().length) {
        <div class="ui info message">
          <b>{{ 'Este important să atașezi imagini de calitate' | i18n }}</b>
          <ul>
            <li>{{ 'Ai grijă ca imaginea să fie bine focalizată și iluminată' | i18n }}</li>
            <li>{{ 'În cazul documentelor, NU include mai mult de o pagina A4 într-o imagine' | i18n }}</li>
          </ul>
        </div>
      } @else if (!isPractice) {
        <div class="ui warning message">
          <b>{{ 'NU include analize medicale! (doar poze cu afecțiuni)' | i18n }}</b>
          <ul>
            <li>{{ 'Doctorul nu va examina analizele atașate aici' | i18n }}</li>
            <li>
              {{ 'Bifează opțiunea de mai sus "Adaugă analize" dacă dorești să atașezi analize' | i18n }}
            </li>
          </ul>
        </div>
      }
      <file-picker
        fieldId="embedfileinput"
        [uploads]="attachments.images"
        [folder]="attachments.folder()"
        [label]="(isPractice ? 'Adaugă fișier' : 'Adaugă imagine') | i18n"
        [labelForMore]="(isPractice ? 'Adaugă încă un fișier' : 'Adaugă încă o imagine') | i18n"
        (chosen)="attachments.addImage($event)"
        (removed)="attachments.tellRemovedImage($event)"
      />
      @if (attachments.isImageTooLarge()) {
        <p class="field-error" role="alert">
          {{ 'Mărimea imaginilor nu trebuie să depășească' | i18n }} {{ largest }}MB!
        </p>
      }
      @if (attachments.images.items().length >= most) {
        <p role="status">
          {{ 'Ai atins limita maximă de' | i18n }} {{ most }}
          {{ (isPractice ? 'fișiere!' : 'imagini!') | i18n }}
        </p>
      }
    </extra-option>
  `,
  styleUrl: './extra-content.css',
  imports: [TranslatePipe, ExtraOption, FilePicker],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ImageExtra {
  private readonly analytics = inject(AnalyticsService);
  private readonly target = inject(WizardTarget);
  private readonly translate = inject(TranslateService);
  protected readonly attachments = inject(QuestionAttachments);
  protected readonly interpretations = inject(QuestionInterpretations);
  protected readonly written = inject(WrittenQuestion);

  protected readonly isPractice = this.target.isPractice;
  protected readonly most = MAX_ATTACHMENTS;
  protected readonly largest = MAX_ATTACHMENT_SIZE_MB;
  protected readonly price = computed(() => {
    if (this.isPractice || this.target.entry!.isVideoMeeting) return '';
    const price = `+${QuestionPrices.EXTRA_IMAGE} lei / ${this.translate.instant('imagine')}`;
    return this.target.firstImageIsFree() ? `${price} ${this.translate.instant('(prima gratuită)')}` : price;
  });

  protected toggle(isOn: boolean): void {
    if (!isOn) this.attachments.removeImages();
    this.analytics.log('ToggleImageAttachment', `${isOn}`);
  }
}
