/*
 * Lets the patient add, change and remove the tests to be interpreted, and logs each of these
 * steps. The rows live in `QuestionInterpretations`, so edits made here are seen by whatever else
 * reads them there. Methods that change the rows do so before logging, so the logged numbers
 * describe the list after the change. The `tell...` methods only log and rely on the caller having
 * made the change.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { FormField } from '@app/kit/form/form-field';
import { IconButton } from '@app/kit/icon-button';
import { BilingualPipe } from '@app/pipes/bilingual.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { told } from '@app/services/told-fields';
import { ExtraOption } from './extra-option';
import type { MedicalTestRow } from './interpretation-rows';
import { isSameRecord, isSameTest, QuestionInterpretations } from './question-interpretations';
import { ReportPicker } from './report-picker';
import { WizardTarget } from './wizard-target';
import { WrittenQuestion } from './written-question';

/** Medical tests whose reports the doctor is to interpret. */
@Component({
  selector: 'medical-tests',
  templateUrl: './medical-tests.html',
  styleUrls: ['./extra-content.css', './interpretation-row.css'],
  imports: [
    IconButton,
    ReactiveFormsModule,
    TranslatePipe,
    BilingualPipe,
    ExtraOption,
    FormField,
    ReportPicker,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MedicalTestsExtra {
  private readonly analytics = inject(AnalyticsService);
  private readonly target = inject(WizardTarget);
  private readonly translate = inject(TranslateService);
  protected readonly interpretations = inject(QuestionInterpretations);
  protected readonly written = inject(WrittenQuestion);
  /**
   * The same `Rows` object as in the service, not a copy: clearing it here also empties what the
   * service counts as taken.
   */
  protected readonly rows = this.interpretations.tests;
  protected readonly isSameTest = isSameTest;
  protected readonly isSameRecord = isSameRecord;

  /** The patient has tried to go on: what is missing is told. */
  readonly isChecked = input(false);
  /**
   * Empty for a video meeting or when there is no cheapest test. The comparison with undefined
   * lets a price of 0 through. With a cheapest price of 50, the Romanian text is "de la 50 lei /
   * analiză".
   */
  protected readonly price = computed(() => {
    const cheapest = this.interpretations.cheapestTest();
    if (cheapest === undefined || this.target.entry!.isVideoMeeting) return '';
    return `${this.translate.instant('de la')} ${cheapest} lei / ${this.translate.instant('analiză')}`;
  });

  /**
   * Switching off discards the rows with their choices and reports; switching on again doesn't
   * bring them back.
   */
  protected toggle(isOn: boolean): void {
    if (!isOn) this.rows.clear();
    this.analytics.log('ToggleMedicalTestsInterpretation', told`${isOn}`);
  }

  protected add(): void {
    this.rows.add();
    // The new row is last, so the list's length is also its number: a third row is logged as item
    // 3.
    this.analytics.log('AddMedicalTestsInterpretationItem', told`{ item: ${this.rows.list().length} }`);
  }

  /**
   * `at` is the row's zero-based place before the removal. Removing the second of three rows logs
   * item 2 and newSize 2.
   */
  protected remove(row: MedicalTestRow, at: number): void {
    this.rows.remove(row);
    const newSize = this.rows.list().length;
    this.analytics.log(
      'RemoveMedicalTestsInterpretationItem',
      told`{ item: ${at + 1}, newSize: ${newSize} }`,
    );
  }

  /** The part of the body and the report belong to the test. */
  protected changeTest(row: MedicalTestRow, at: number): void {
    row.form.controls.medicalTestSubtype.reset();
    // The loop runs over the array read before the first removal and takes out each file by its
    // `uuid`.
    row.reports.items().forEach(({ uuid }) => row.reports.remove(uuid));
    const { medicalTestType } = row.value();
    // Without a chosen test there is nothing to log, but the subtype and the files above must be
    // cleared all the same.
    if (!medicalTestType) return;
    const { name, interpretation } = medicalTestType;
    const type = name.ro.toLowerCase();
    const interpretationType = interpretation.name?.ro.toLowerCase();
    // An interpretation without a Romanian price is logged with price 0.
    this.analytics.log(
      'ChangeMedicalTestType',
      told`{ item: ${at + 1}, type: ${{ type }}, interpretationType: ${{ interpretationType }}, price: ${interpretation.price?.ro ?? 0} }`,
    );
  }

  protected tellSubtype(row: MedicalTestRow, at: number): void {
    const subtype = row.value().medicalTestSubtype?.name?.ro.toLowerCase();
    this.analytics.log('ChangeMedicalTestSubtype', told`{ item: ${at + 1}, subtype: ${{ subtype }} }`);
  }

  /**
   * Takes the number of files as the number of the new one, so call it once the file is in the
   * list: after a second file it logs file 2.
   */
  protected tellReport(row: MedicalTestRow, at: number): void {
    const count = row.reports.items().length;
    this.analytics.log('AddMedicalTestReport', told`{ item: ${at + 1}, file: ${count} }`);
  }

  /**
   * Call it after the file has left the row, with the file's earlier zero-based place. Removing
   * the first of three files logs file 1 and newSize 2.
   */
  protected tellRemovedReport(row: MedicalTestRow, at: number, file: number): void {
    const newSize = row.reports.items().length;
    this.analytics.log(
      'RemoveMedicalTestReport',
      told`{ item: ${at + 1}, file: ${file + 1}, newSize: ${newSize} }`,
    );
  }
}
