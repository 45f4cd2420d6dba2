/*
 * Shows the interpretations of a test or of one of its variants, with a form to add or edit them
 * in place. The same component serves both cases, and `variantAt` decides which list is read.
 * Pencils and the add button write a target to the store, and the computed signals turn it back
 * into the form shown here.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { OpensInPlace } from '@app/kit/form/opens-in-place';
import type { MedicalTest } from '@model/records/medical-test';
import { SupportedInterpretationTypes } from '@model/tables/interpretations';
import { CatalogueStore, itemAt } from './catalogue-store';
import { BothNamesPipe } from './both-names.pipe';
import { EditPencil } from './edit-pencil';
import { InterpretationForm } from './interpretation-form';

@Component({
  selector: 'interpretation-list',
  template: `
    @let list = newForm();
    @for (type of types(); track $index) {
      <p [class.edited]="type === edited()">
        {{ type.name | bothNames }}
        <edit-pencil
          [opens]="{ kind: list.kind, testId: list.testId, variantAt: list.variantAt, at: $index }"
          [name]="type.name?.ro"
        />
        <br />Preț: {{ type.price?.ro ?? 0 }} lei (€{{ type.price?.en ?? 0 }}) <br />Onorariu:
        {{ type.fee ?? 0 }} lei
      </p>
    }
    <ng-content />
    @if (store.isEditModeEnabled() && freeNames().length) {
      <button type="button" class="ui button" [hidden]="store.openForm()" (click)="store.openForm.set(list)">
        <i class="plus icon" aria-hidden="true"></i>
        Adaugă tip de interpretare
      </button>
    }
    @for (target of forms(); track target) {
      <interpretation-form
        opensInPlace
        class="edited"
        [target]="target"
        [edited]="edited()"
        [names]="edited() ? [edited()!.name?.ro ?? ''] : freeNames()"
      />
    }
  `,
  styleUrl: './edited.css',
  imports: [BothNamesPipe, EditPencil, InterpretationForm, OpensInPlace],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InterpretationList {
  protected readonly store = inject(CatalogueStore);

  readonly test = input.required<MedicalTest>();
  /** The index of the test's variant. Undefined if the interpretations belong to the test itself. */
  readonly variantAt = input<number>();

  /**
   * With no index, `itemAt` gives undefined and the test itself supplies the interpretations.
   */
  protected readonly types = computed(
    () => (itemAt(this.test().variants, this.variantAt()) ?? this.test()).interpretation ?? [],
  );
  /**
   * Each type can be added once per list. If the table has A, B and C and the list already has B,
   * then A and C remain. When none remains, the add button disappears.
   */
  protected readonly freeNames = computed(() =>
    SupportedInterpretationTypes.map(({ name }) => name.ro).filter(
      (name) => !this.types().some((type) => type.name?.ro === name),
    ),
  );
  /**
   * The target without `at`, which means a new entry. The template also takes its fields for the
   * pencils and adds the index there. `as const` keeps the kind a literal, as `OpenForm` requires.
   */
  protected readonly newForm = computed(() => ({
    kind: 'interpretation' as const,
    testId: this.test()._id,
    variantAt: this.variantAt(),
  }));
  /**
   * A test and its variants share one test id, so the id alone would open the form in several
   * lists at once. The index separates them, and `undefined` matches only the test's own list.
   */
  protected readonly forms = computed(() =>
    this.store
      .formsOf('interpretation', this.test()._id)
      .filter(({ variantAt }) => variantAt === this.variantAt()),
  );
  /**
   * Undefined when no form is open here or when the open one adds an entry. The template marks the
   * edited row by comparing with this object, and offers `freeNames` when it is undefined.
   */
  protected readonly edited = computed(() => itemAt(this.types(), this.forms()[0]?.at));
}
