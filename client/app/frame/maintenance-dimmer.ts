/*
 * Covers the whole page with a modal dialog while `active` is true. An effect closes and reopens
 * it whenever `active` or the topmost dialog changes, and the `close` event leads back to
 * `coverPage`, so the cover stays until `active` turns false.
 */
import {
  ChangeDetectionStrategy,
  Component,
  effect,
  ElementRef,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { OpenDialogs } from '@app/kit/modal/open-dialogs';

@Component({
  selector: 'maintenance-dimmer',
  template: `
    <dialog #dimmer class="maintenance" closedby="none" tabindex="-1" (close)="coverPage()">
      <i class="huge cogs icon" aria-hidden="true"></i>
      <h2>{{ 'Kelvora se află momentan în mentenanță tehnică' | i18n }}</h2>
      <p>
        {{ 'Ne așteptăm să revenim în aproximativ 30 de minute, vă mulțumim pentru răbdare.' | i18n }}
      </p>
    </dialog>
  `,
  styles: `
    .maintenance[open] {
      display: grid;
      place-content: center;
      justify-items: center;
      gap: 1rem;
      width: 100%;
      max-width: none;
      height: 100%;
      max-height: none;
      padding: 1.5rem;
      border: 0;
      background: var(--ink);
      color: #fff;
      text-align: center;
      text-wrap: balance;
    }
    h2 {
      margin: 0;
      color: inherit;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MaintenanceDimmer {
  readonly active = input.required<boolean>();
  private readonly dimmer = viewChild.required<ElementRef<HTMLDialogElement>>('dimmer');

  constructor() {
    const { topmost } = inject(OpenDialogs);
    effect(() => {
      // Reopen the maintenance dialog when another dialog opens, to stay on top.
      topmost();
      // The browser puts a modal dialog on top at the moment it is shown, so an open one must be
      // closed first to get above a newer dialog.
      this.dimmer().nativeElement.close();
      this.coverPage();
    });
  }

  /** Called again after the dialog closes, because some browsers let a second Escape close any dialog. */
  protected coverPage(): void {
    // The `close` event arrives after the effect has already reopened the dialog; the `open` check
    // then makes this second call do nothing.
    const dimmer = this.dimmer().nativeElement;
    if (this.active() && !dimmer.open) dimmer.showModal();
  }
}
