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

/** A list of items that fold away. Opening one closes the others, unless it isn't `exclusive`. */
@Component({
  selector: 'sm-accordion',
  template: '<ng-content />',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KvAccordionComponent {
  readonly exclusive = input(true, { transform: booleanAttribute });

  private readonly id = `accordion-${++accordions}`;
  /** The browser keeps one item open among those of the same name. */
  readonly itemName = computed(() => (this.exclusive() ? this.id : null));
}

/**
 * One item: fills its title row from `.accordion-title` and its content from `.accordion-content`. `active`
 * opens and closes it, and follows what the reader does.
 */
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
  /** One line under the title, shown while `preview` is true. Who listens opens the item instead. */
  readonly previewText = input<string | null>();
  readonly preview = input(false);
}
