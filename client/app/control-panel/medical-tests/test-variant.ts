/*
 * Shows one variant of a medical test with its pencil, interpretations and doctors. The parent
 * passes the whole test and an index, and the variant is looked up from them again on each change,
 * so a new test record reaches the child components without a copy kept here.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import type { MedicalTest } from '@model/records/medical-test';
import { CatalogueStore } from './catalogue-store';
import { EditPencil } from './edit-pencil';
import { InterpretationList } from './interpretation-list';
import { VariantDoctors } from './variant-doctors';

@Component({
  selector: 'test-variant',
  template: `
    <p class="name">
      {{ at() + 2 }}. {{ variant().name }}
      <edit-pencil [opens]="{ kind: 'variant', testId: test()._id, at: at() }" [name]="variant().name" />
    </p>
    <interpretation-list [test]="test()" [variantAt]="at()">
      <variant-doctors [test]="test()" [at]="at()" />
    </interpretation-list>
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
  /** The index from 0. On the screen, the medical test is number 1, and its first variant is number 2. */
  readonly at = input.required<number>();

  /**
   * The index must point to an existing variant: the assertions do not check it, and a position
   * past the end would make the template fail on the name.
   */
  protected readonly variant = computed(() => this.test().variants![this.at()]!);
  /**
   * Compares with the first open variant form of this test. A form without a position, or no form,
   * gives undefined, which equals no index, so no variant is marked.
   */
  protected readonly isEdited = computed(
    () => this.store.formsOf('variant', this.test()._id)[0]?.at === this.at(),
  );
}
