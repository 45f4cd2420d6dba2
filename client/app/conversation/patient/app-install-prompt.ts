/*
 * Offers the installation of the web app in a modal, right after the first rendering. It does so
 * only if an install prompt is available on the window and this browser's storage has no mark of
 * an earlier offer. Agreeing closes the modal and hands over to the browser's own prompt, while
 * declining just closes it.
 */
import { afterNextRender, ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { safeLocalStorage } from '@app/data/browser-storage';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';

const OFFERED = 'install-offered';

/** Offers once per browser to install the web app, if this is possible. */
@Component({
  selector: 'app-install-prompt',
  template: `
    <kv-modal class="small" [title]="'Dorești să instalezi aplicația?' | i18n">
      <modal-content>
        <div class="ui info message">
          {{ 'Pentru a accesa facil aplicația Kelvora, apasă pe butonul' | i18n }}
          <i lang="en">Install/Add</i>
          {{
            'ca în imaginea de mai jos. Aceasta se va salva lângă restul aplicațiilor de pe telefonul tău pentru acces facil.'
              | i18n
          }}
        </div>
        <img
          alt=""
          loading="lazy"
          width="480"
          height="320"
          [src]="isComputer() ? 'assets/install-app-on-desktop.png' : 'assets/install-app-on-mobile.jpg'"
        />
      </modal-content>
      <modal-actions>
        <button closesModal>
          {{ 'Nu doresc instalare' | i18n }}
        </button>
        <button type="button" class="ui primary button" (click)="promptAppInstallation()">
          {{ 'Da, adaugă' | i18n }}
        </button>
      </modal-actions>
    </kv-modal>
  `,
  styleUrl: './prompt-picture.css',
  imports: [TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AppInstallPrompt {
  protected readonly isComputer = inject(BreakpointService).isComputer;
  readonly appInstallModal = viewChild.required(KvModalComponent);

  constructor() {
    // The required view child can't be read in the constructor, where it would throw, because the
    // view doesn't exist yet. The callback also doesn't run during server rendering, where there
    // is no window.
    afterNextRender(() => {
      if (!window.installPrompt || safeLocalStorage.get(OFFERED)) return;
      // Stored before the modal opens: seeing the offer counts, whatever the patient does with it,
      // even reloading the page.
      safeLocalStorage.set(OFFERED, 'yes');
      this.appInstallModal().show();
    });
  }

  protected promptAppInstallation(): void {
    this.appInstallModal().hide();
    // Called straight from the click, since browsers expect a user gesture before they show their
    // install dialog.
    void window.installPrompt?.prompt();
  }
}
