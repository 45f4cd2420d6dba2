import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { OpensInPlace } from '@app/kit/form/opens-in-place';
import type { MedicalTest, MedicalTestVariant } from '@model/records/medical-test';
import { SupportedInterpretationTypes } from '@model/tables/interpretations';
import { CatalogueStore } from './catalogue-store';
import { EditPencil } from './edit-pencil';
import { InterpretationForm } from './interpretation-form';

/** In which ways a test is interpreted, and at what prices: the test's own list, or a variant's. */
@Component({
  selector: 'interpretation-list',
  template: `
    @let list = newForm();
    @for (type of types(); track type._id) {
      <p [class.edited]="type === edited()">
        {{ type.name?.ro }} ({{ type.name?.en }})
        <edit-pencil
          [opens]="{ kind: list.kind, testId: list.testId, variantId: list.variantId, typeId: type._id }"
          [name]="type.name?.ro"
        />
        <br />Preț: {{ type.price?.ro }} lei (€{{ type.price?.en }}) <br />Onorariu: {{ type.fee }} lei
      </p>
    }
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
        [names]="edited() ? [edited()!.name!.ro] : freeNames()"
      />
    }
  `,
  styleUrl: './edited.css',
  imports: [EditPencil, InterpretationForm, OpensInPlace],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InterpretationList {
  protected readonly store = inject(CatalogueStore);

  readonly test = input.required<MedicalTest>();
  /** Undefined for the test's own list. */
  readonly variant = input<MedicalTestVariant>();

  protected readonly types = computed(() => (this.variant() ?? this.test()).interpretation ?? []);
  /** The kinds that aren't in the list yet. */
  protected readonly freeNames = computed(() =>
    SupportedInterpretationTypes.map(({ name }) => name.ro).filter(
      (name) => !this.types().some((type) => type.name?.ro === name),
    ),
  );
  protected readonly newForm = computed(() => ({
    kind: 'interpretation' as const,
    testId: this.test()._id,
    variantId: this.variant()?._id,
  }));
  protected readonly forms = computed(() =>
    this.store
      .formsOf('interpretation', this.test()._id)
      .filter(({ variantId }) => variantId === this.variant()?._id),
  );
  protected readonly edited = computed(() => this.types().find(({ _id }) => _id === this.forms()[0]?.typeId));
}
