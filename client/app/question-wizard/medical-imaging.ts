import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { FormField } from '@app/kit/form/form-field';
import { IconButton } from '@app/kit/icon-button';
import { BilingualPipe } from '@app/pipes/bilingual.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { told } from '@app/services/told-fields';
import type { MedicalTestSubtype } from '@model/records/medical-test';
import { ExtraOption } from './extra-option';
import { ImagingArchive } from './imaging-archive';
import { MedicalImagisticRow, MOST_LINK_INFO_CHARS } from './interpretation-rows';
import { isSameTest, QuestionInterpretations } from './question-interpretations';
import { ReportPicker } from './report-picker';
import { WizardTarget } from './wizard-target';
import { WrittenQuestion } from './written-question';

/** Medical imaging that the doctor is to interpret, segment by segment. */
@Component({
  selector: 'medical-imaging',
  templateUrl: './medical-imaging.html',
  styleUrls: ['./extra-content.css', './interpretation-row.css'],
  imports: [
    IconButton,
    ReactiveFormsModule,
    TranslatePipe,
    BilingualPipe,
    ExtraOption,
    FormField,
    ImagingArchive,
    ReportPicker,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MedicalImagingExtra {
  private readonly analytics = inject(AnalyticsService);
  private readonly target = inject(WizardTarget);
  private readonly translate = inject(TranslateService);
  protected readonly interpretations = inject(QuestionInterpretations);
  protected readonly written = inject(WrittenQuestion);
  protected readonly rows = this.interpretations.imaging;
  protected readonly isSameTest = isSameTest;
  protected readonly mostLinkInfo = MOST_LINK_INFO_CHARS;

  /** The patient has tried to go on: what is missing is told. */
  readonly isChecked = input(false);
  protected readonly price = computed(() => {
    const cheapest = this.interpretations.cheapestImaging();
    if (cheapest === undefined || this.target.entry!.isVideoMeeting) return '';
    return `${this.translate.instant('de la')} ${cheapest} lei / ${this.translate.instant('imagistică')}`;
  });

  protected toggle(isOn: boolean): void {
    if (!isOn) this.rows.clear();
    this.analytics.log('ToggleMedicalImagisticsInterpretation', told`${isOn}`);
  }

  protected add(): void {
    this.rows.add();
    this.analytics.log('AddMedicalImagisticInterpretationItem', told`{ item: ${this.rows.list().length} }`);
  }

  protected remove(row: MedicalImagisticRow, at: number): void {
    this.rows.remove(row);
    const newSize = this.rows.list().length;
    this.analytics.log(
      'RemoveMedicalImagisticInterpretationItem',
      told`{ item: ${at + 1}, newSize: ${newSize} }`,
    );
  }

  protected changeType(row: MedicalImagisticRow, at: number): void {
    row.form.controls.medicalImagisticSubtype.reset();
    const { medicalImagisticType } = row.value();
    if (!medicalImagisticType) return;
    const { name, interpretation } = medicalImagisticType;
    const type = name.ro.toLowerCase();
    const interpretationType = interpretation.name?.ro.toLowerCase();
    this.analytics.log(
      'ChangeMedicalImagisticType',
      told`{ item: ${at + 1}, type: ${{ type }}, interpretationType: ${{ interpretationType }}, price: ${interpretation.price?.ro ?? 0} }`,
    );
  }

  protected toggleSegment(row: MedicalImagisticRow, at: number, segment: MedicalTestSubtype): void {
    row.toggleSegment(segment);
    row
      .value()
      .medicalImagisticSubtype?.forEach(({ name }) =>
        this.analytics.log(
          'ChangeImagerySubtype',
          told`{ item: ${at + 1}, subtype: ${{ subtype: name?.ro.toLowerCase() }} }`,
        ),
      );
  }

  protected tellArchive(at: number): void {
    this.analytics.log('AddMedicalImagisticArchive', told`{ item: ${at + 1} }`);
  }

  protected tellRemovedArchive(at: number): void {
    this.analytics.log('RemoveMedicalImagisticArchive', told`{ item: ${at + 1}, file: 1, newSize: 0 }`);
  }

  protected tellReport(row: MedicalImagisticRow, at: number): void {
    const count = row.reports.items().length;
    this.analytics.log('AddMedicalImagisticFile', told`{ item: ${at + 1}, file: ${count} }`);
  }

  protected tellRemovedReport(row: MedicalImagisticRow, at: number, file: number): void {
    const newSize = row.reports.items().length;
    this.analytics.log(
      'RemoveMedicalImagisticFile',
      told`{ item: ${at + 1}, file: ${file + 1}, newSize: ${newSize} }`,
    );
  }
}
