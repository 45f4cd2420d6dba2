import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  model,
} from '@angular/core';

let accordions = 0;

/** A list of collapsible items. In an `exclusive` list, opening an item closes the others. */
@Component({
  selector: 'sm-accordion',
  template: '<ng-content />',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KvAccordionComponent {
  readonly exclusive = input(true, { transform: booleanAttribute });

  private readonly id = `accordion-${++accordions}`;
  /** Browsers open only one of the `<details>` elements with the same name. */
  readonly itemName = computed(() => (this.exclusive() ? this.id : null));
}

/** A collapsible item with the slots `.accordion-title` and `.accordion-content`. */
@Component({
  selector: 'sm-accordion-item',
  template: `
    <details
      #details
      [attr.name]="accordion.itemName()"
      [open]="active()"
      (toggle)="active.set(details.open)"
    >
      <summary>
        <i class="dropdown icon"></i>
        <ng-content select=".accordion-title" />
        @if (preview() && previewText()) {
          <div class="preview" aria-hidden="true">{{ previewText() }}</div>
        }
      </summary>
      <ng-content select=".accordion-content" />
    </details>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KvAccordionItemComponent {
  protected readonly accordion = inject(KvAccordionComponent);

  readonly active = model(false);
  readonly previewText = input<string | null>();
  readonly preview = input(false);
}
