/*
 * Offers the tests or the medical imaging of a question as one option with a list of rows,
 * depending on the kind passed in. That kind selects the texts and event names, the rows and the
 * offer, so the same code serves both. The rows are in QuestionInterpretations; this component
 * adds and removes them there, and logs each step with positions counted from 1.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { ExtraCheckbox } from './extra-checkbox';
import type { MedicalImagisticRow, MedicalTestRow, Rows } from './interpretation-rows';
import { MedicalImaging } from './medical-imaging';
import { MedicalTestFields } from './medical-test-fields';
import { QuestionInterpretations } from './question-interpretations';
import { WizardContext } from './wizard-context';
import { WizardStore } from './wizard-store';

/**
 * The keys have to match those of the rows and offers in QuestionInterpretations, as the same
 * input is used to look up all three.
 */
const kinds = {
  tests: {
    option: 'medicalTestsInterpretation',
    name: 'Adaugă analize (raport medical)',
    examples: 'Ex: analize de laborator, grafice (EKG), interpretări scrise etc.',
    unit: 'analiză',
    add: 'Adaugă analiză',
    addAnother: 'Adaugă încă o analiză',
    remove: 'Șterge analiză',
    nothingOffered: 'Doctorul nu mai interpretează analize.',
    toggled: 'ToggleMedicalTestsInterpretation',
    added: 'AddMedicalTestsInterpretationItem',
    removed: 'RemoveMedicalTestsInterpretationItem',
  },
  imaging: {
    option: 'medicalImagisticsInterpretation',
    name: 'Adaugă imagistică medicală',
    examples: 'Ex: RMN/CT (fișiere speciale DICOM), radiografii, endoscopii etc.',
    unit: 'imagistică',
    add: 'Adaugă o imagistică',
    addAnother: 'Adaugă încă o imagistică',
    remove: 'Șterge imagistică',
    nothingOffered: 'Doctorul nu mai interpretează imagistică.',
    toggled: 'ToggleMedicalImagisticsInterpretation',
    added: 'AddMedicalImagisticInterpretationItem',
    removed: 'RemoveMedicalImagisticInterpretationItem',
  },
} as const;

@Component({
  selector: 'interpretations-extra',
  templateUrl: './interpretations-extra.html',
  styleUrl: './extra-content.css',
  styles: `
    .remove {
      justify-self: end;
      margin: 0;
    }
  `,
  imports: [ExtraCheckbox, MedicalImaging, MedicalTestFields, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InterpretationsExtra {
  private readonly analytics = inject(AnalyticsService);
  private readonly interpretations = inject(QuestionInterpretations);
  private readonly context = inject(WizardContext);
  private readonly translate = inject(TranslateService);
  protected readonly store = inject(WizardStore);

  readonly of = input.required<keyof typeof kinds>();
  readonly wasSubmitted = input(false);

  protected readonly kind = computed(() => kinds[this.of()]);
  /**
   * The declared type joins the two kinds of list into one, so that the methods below can call add
   * and remove without telling them apart.
   */
  protected readonly rows = computed(
    (): Rows<MedicalTestRow | MedicalImagisticRow> => this.interpretations[this.of()],
  );
  protected readonly offer = computed(() => this.interpretations.offers[this.of()]());
  /**
   * Only imaging rows have archives, and checking the kind first lets the compiler accept the
   * access.
   */
  protected readonly hasArchive = computed(() =>
    this.rows()
      .list()
      .some((row) => row.of === 'imaging' && !row.archives.isEmpty()),
  );
  /**
   * Names the lowest price on offer: 80 and 50 give "de la 50 lei / analiză", and a missing price
   * counts as 0. An empty offer returns early, since Math.min without arguments would give
   * Infinity.
   */
  protected readonly price = computed(() => {
    if (!this.offer().length || this.context.includesExtras()) return '';
    const cheapest = Math.min(...this.offer().map(({ interpretation }) => interpretation.price?.ro ?? 0));
    return `${this.translate.instant('de la')} ${cheapest} lei / ${this.translate.instant(this.kind().unit)}`;
  });

  /**
   * Rows are removed from the front, so each is at position 0 when its turn comes. With three
   * rows, item 1 is logged three times, with new sizes 2, 1 and 0. The loop runs over the array
   * read at its start, which remove doesn't change.
   */
  protected toggle(isOn: boolean): void {
    if (!isOn)
      this.rows()
        .list()
        .forEach((row) => this.remove(row, 0));
  }

  /**
   * Logged after the row was added, so the length is the new row's own number: adding a third row
   * logs item 3.
   */
  protected add(): void {
    this.rows().add();
    this.analytics.log(this.kind().added, analyticsAction`{ item: ${this.rows().list().length} }`);
  }

  /**
   * The caller passes the position, because it can't be found once the row is gone. The size is
   * read after the removal and doesn't count the row.
   */
  protected remove(row: MedicalTestRow | MedicalImagisticRow, at: number): void {
    this.rows().remove(row);
    const newSize = this.rows().list().length;
    this.analytics.log(this.kind().removed, analyticsAction`{ item: ${at + 1}, newSize: ${newSize} }`);
  }
}
