/*
 * Keeps the tests and images that the patient wants interpreted, beside what the doctor offers.
 * The offer follows the context and the catalogue, and two effects fit the rows to it: one adds
 * rows for images that can be sent again, the other swaps outdated choices for current records.
 * `taken` gives the rows that count for this kind of question, and `isComplete` judges a single
 * row.
 */
import { computed, effect, inject, Injectable, untracked } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { liveQuery } from '@app/data/collection';
import { MedicalTests } from '@app/data/collections';
import type { SupportedMedicalTest } from '@model/records/question-form';
import { allTests, interpretationOffer, isImaging, offeredTests } from '@model/rules/offered-tests';
import { MedicalImagisticRow, MedicalTestRow, Rows } from './interpretation-rows';
import { WizardContext } from './wizard-context';

/**
 * Two nulls count as the same, so an empty choice matches the empty option of a select.
 */
export const isSameRecord = (a: { _id: string } | null, b: { _id: string } | null): boolean =>
  a?._id === b?._id;
/** Returns true for the same medical test, even if it was renamed or the doctor's price list has changed. */
export const isSameTest = (a: SupportedMedicalTest | null, b: SupportedMedicalTest | null): boolean =>
  (a?.interpretation._id === b?.interpretation._id && a?.name.ro === b?.name.ro) ||
  (a?.interpretation.name?.ro === b?.interpretation.name?.ro &&
    !!a?.subtypes.some((subtype) => b?.subtypes.some((other) => isSameRecord(subtype, other))));

@Injectable()
export class QuestionInterpretations {
  private readonly context = inject(WizardContext);
  private readonly translate = inject(TranslateService);
  private readonly catalogue = liveQuery(MedicalTests);

  readonly tests = new Rows(() => new MedicalTestRow());
  readonly imaging = new Rows(() => new MedicalImagisticRow());

  /**
   * A pseudo doctor has no price list of their own here, so the offer starts from `allTests`. Any
   * language but the default uses "en".
   */
  private readonly offer = computed(() => {
    const tests = this.context.isPseudoDoctor()
      ? allTests(this.context.doctorId(), this.catalogue())
      : offeredTests(this.context.doctorUser(), this.catalogue());
    return interpretationOffer(tests, this.translate.isDefaultLang ? 'ro' : 'en');
  });
  readonly offers = {
    tests: computed(() => this.offer().filter((test) => !isImaging(test))),
    imaging: computed(() => this.offer().filter(isImaging)),
  };
  /**
   * Fixed at creation, so outside a practice the context must have its entry before this service
   * is created.
   */
  private readonly areTaken = !this.context.isPractice && !this.context.entry!.isFreeClarification;
  readonly takesTests = computed(() => this.areTaken);
  readonly takesImaging = computed(() => this.areTaken && !this.context.isVeterinary());
  /** The medical images that the patient can send again in a clarification. */
  readonly resendableImaging = computed(() => this.context.clarified()?.medicalImagistics ?? []);
  /**
   * Rows of a kind that isn't taken stay in their lists but are left out. Images to be sent again
   * count only once they have a source.
   */
  readonly taken = computed(() => [
    ...(this.takesTests() ? this.tests.list() : []),
    ...(this.takesImaging() ? this.imaging.list() : []),
    ...(this.resendableImaging().length ? this.imaging.list().filter((row) => row.hasSource()) : []),
  ]);

  /**
   * No choice counts as offered, so an empty row isn't mistaken for a withdrawn test.
   */
  readonly isOffered = (choice: SupportedMedicalTest | null): boolean =>
    !choice || this.offer().some((test) => isSameTest(test, choice));

  constructor() {
    effect(() => {
      // With three images and one row, two are missing. Each run adds one row, and the longer list
      // makes the effect run again until none is missing.
      const missing = this.resendableImaging().length - this.imaging.list().length;
      if (missing > 0) untracked(() => this.imaging.add());
    });
    effect(() => {
      for (const row of [...this.tests.list(), ...this.imaging.list()]) {
        const { value } = row.choice;
        const current = this.offer().find((test) => isSameTest(test, value));
        // The identity check stops the renewal once the row holds the current record. A choice
        // that is no longer offered stays as it is, and `isComplete` then rejects its row.
        if (current && current !== value) untracked(() => row.renewChoice(current));
      }
    });
  }

  isComplete(row: MedicalTestRow | MedicalImagisticRow): boolean {
    // In a clarification, the patient sends medical images without describing them.
    if (this.resendableImaging().length && row.of === 'imaging') return row.hasValidSource();
    // `isOffered` accepts an empty choice, so a missing test has to be caught by the row's own
    // check.
    return row.isComplete() && this.isOffered(row.type());
  }
}
