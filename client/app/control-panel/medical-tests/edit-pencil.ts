/*
 * Shows a pencil button in edit mode that opens the form for one catalogue entry. A click puts the
 * given target into the store's `openForm`, which replaces any form that was open. The lists that
 * read this signal then show the matching form.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { isEqual } from '@model/ddp/ejson';
import { CatalogueStore, OpenForm } from './catalogue-store';

@Component({
  selector: 'edit-pencil',
  template: `
    @if (store.isEditModeEnabled()) {
      <button
        type="button"
        class="plain-button link"
        [attr.aria-label]="'Editează ' + name()"
        [attr.aria-expanded]="isOpen()"
        (click)="store.openForm.set(opens())"
      >
        <i class="pencil icon" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: `
    .icon {
      width: var(--touch);
      margin: 0;
    }
    button {
      margin-block: -0.75rem;
      vertical-align: middle;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EditPencil {
  protected readonly store = inject(CatalogueStore);

  readonly opens = input.required<OpenForm>();
  /** The name of the edited item, for screen readers. */
  readonly name = input.required<string | undefined>();

  /**
   * Compares the contents, so a target built anew with the same fields still counts as the open
   * one.
   */
  protected readonly isOpen = computed(() => isEqual(this.store.openForm(), this.opens()));
}
