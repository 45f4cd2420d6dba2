/*
 * Drives one table row for a medical test, together with the forms that are open on it. The shared
 * store holds the open forms, so the row is marked as edited from the same list that the computed
 * values here read. The position kept in the first subtype form decides both which subtype is
 * shown for editing and which one a save is sent for.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { OpensInPlace } from '@app/kit/form/opens-in-place';
import type { BilingualText, MedicalTest } from '@model/records/medical-test';
import { CatalogueStore, itemAt } from './catalogue-store';
import { BothNamesPipe } from './both-names.pipe';
import { EditPencil } from './edit-pencil';
import { InterpretationList } from './interpretation-list';
import { NameForm } from './name-form';
import { TestVariant } from './test-variant';
import { VariantForm } from './variant-form';

@Component({
  selector: 'tr[medicalTest]',
  templateUrl: './test-row.html',
  styleUrls: ['./edited.css', './test-row.css'],
  host: { '[class.edited]': "store.formsOf('test', test()._id).length" },
  imports: [BothNamesPipe, EditPencil, InterpretationList, NameForm, OpensInPlace, TestVariant, VariantForm],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TestRow {
  protected readonly store = inject(CatalogueStore);

  readonly test = input.required<MedicalTest>({ alias: 'medicalTest' });

  /**
   * True only with at least one subtype and an interpretation on the test itself or on one of its
   * variants. One subtype and an interpretation only on the second variant is enough;
   * interpretations without a subtype are not.
   */
  protected readonly canBeChosen = computed(() => {
    const { subtypes, variants = [] } = this.test();
    return (
      !!subtypes?.length && [this.test(), ...variants].some(({ interpretation }) => interpretation?.length)
    );
  });

  protected readonly subtypeForms = computed(() => this.store.formsOf('subtype', this.test()._id));
  protected readonly editedSubtype = computed(() => itemAt(this.test().subtypes, this.subtypeForms()[0]?.at));
  /**
   * Reads the position when the save runs. It is undefined if the form holds no position.
   */
  protected readonly saveSubtype = (name: BilingualText) =>
    this.store.saveSubtype(this.test()._id, name, this.subtypeForms()[0]?.at);

  protected readonly variantForms = computed(() => this.store.formsOf('variant', this.test()._id));
}
