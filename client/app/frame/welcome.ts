/*
 * Shows a welcome dialog each time the parent increases `times`. The button only hides the modal.
 * The rest happens in `endWelcome`, which the modal's hide event calls, so it doesn't depend on
 * this button.
 */
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  inject,
  Injector,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { WelcomeService } from '@app/services/welcome.service';
import { focusScreenHeading } from './screen-heading';

@Component({
  selector: 'welcome-modal',
  template: `
    <kv-modal
      class="small"
      contentClass="center aligned"
      noActions
      [label]="'Bine ai venit pe Kelvora' | i18n"
      (onModalHide)="endWelcome()"
    >
      <modal-content>
        <img src="assets/logo-small.png" alt="Kelvora" width="180" height="42" loading="lazy" />
        <h1>{{ 'Bine ai venit pe Kelvora' | i18n }}</h1>
        <p class="muted">{{ 'Alege un doctor și scrie o întrebare' | i18n }}</p>
        <button
          id="continue-to-app"
          type="button"
          class="ui large fluid primary button"
          (click)="welcomeModal().hide()"
        >
          {{ 'Continuă' | i18n }}
        </button>
      </modal-content>
    </kv-modal>
  `,
  imports: [TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WelcomeComponent {
  private readonly injector = inject(Injector);
  protected readonly welcomeModal = viewChild.required(KvModalComponent);
  /** Increase this number to open the dialog. */
  readonly times = input.required<number>();
  private readonly welcome = inject(WelcomeService);

  constructor() {
    // Runs after rendering, because the required `welcomeModal` query throws an error if it is
    // read before the view exists.
    afterRenderEffect(() => {
      // At 0 the dialog stays closed; a change from 0 to 1, or from 1 to 2, opens it. `untracked`
      // keeps signals that are read while opening from running the effect again, which could
      // reopen a closed dialog.
      if (this.times()) untracked(() => this.welcomeModal().show({ blurring: true }));
    });
  }

  protected endWelcome(): void {
    // Focus the heading, because the element that had the focus before the sign-up may no longer exist.
    focusScreenHeading(this.injector);
    this.welcome.isWelcoming.set(false);
  }
}
