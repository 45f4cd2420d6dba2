import { booleanAttribute, ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';

@Component({
  selector: 'chat-bubble',
  template: '<ng-content />',
  styles: `
    :host {
      display: block;
      margin-bottom: 1rem;
      padding: 0.9rem var(--gap);
      border: 1px solid var(--line);
      border-radius: var(--radius);
      background: var(--surface);
      box-shadow: var(--shadow);
      overflow-wrap: anywhere;
    }
    :host(:is(.left-bubble, .right-bubble)) {
      box-sizing: border-box;
      width: fit-content;
      min-width: min(22rem, 92%);
      max-width: 92%;
    }
    :host(.left-bubble) {
      border-bottom-left-radius: 0.2rem;
    }
    :host(.right-bubble) {
      margin-left: auto;
      border-bottom-right-radius: 0.2rem;
      background: var(--primary-tint);
    }
    :host(.wide) {
      width: 100%;
    }
    :host(.ended) {
      background: var(--page);
    }
  `,
  host: { '[class]': 'side()', '[class.ended]': 'isEnded()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChatBubble {
  readonly from = input.required<'patient' | 'doctor'>();
  readonly isEnded = input(false, { transform: booleanAttribute });

  private readonly role = inject(Accounts).role;
  protected readonly side = computed(() => {
    if (this.role() === 'admin') return '';
    return this.from() === this.role() ? 'right-bubble' : 'left-bubble';
  });
}
