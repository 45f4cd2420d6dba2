import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import type { MedicalTest, MedicalTestVariant } from '@model/records/medical-test';
import { CatalogueStore } from './catalogue-store';
import { EditPencil } from './edit-pencil';
import { InterpretationList } from './interpretation-list';
import { VariantDoctors } from './variant-doctors';

/** Other interpretations and prices of a test, for the doctors who are listed here. */
@Component({
  selector: 'test-variant',
  template: `
    <p class="name">
      {{ number() }}. {{ variant().name }}
      <edit-pencil
        [opens]="{ kind: 'variant', testId: test()._id, variantId: variant()._id }"
        [name]="variant().name"
      />
    </p>
    <interpretation-list [test]="test()" [variant]="variant()" />
    <variant-doctors [test]="test()" [variant]="variant()" />
  `,
  styles: `
    :host {
      display: block;
    }
    .name {
      margin: 0 0 0.5rem;
      font-weight: 600;
    }
  `,
  styleUrl: './edited.css',
  host: { '[class.edited]': 'isEdited()' },
  imports: [EditPencil, InterpretationList, VariantDoctors],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TestVariant {
  private readonly store = inject(CatalogueStore);

  readonly test = input.required<MedicalTest>();
  readonly variant = input.required<MedicalTestVariant>();
  /** The test's own interpretations are the first. */
  readonly number = input.required<number>();

  protected readonly isEdited = computed(
    () => this.store.formsOf('variant', this.test()._id)[0]?.variantId === this.variant()._id,
  );
}
