import { ChangeDetectionStrategy, Component, effect, inject, signal, untracked } from '@angular/core';
import { NewBuild } from '@app/data/new-build';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/**
 * Stands in a `@defer` block's `@error`: the code could not be had, since the network is gone or the server has a
 * newer build of the client. The block never asks again, but a new page does, which comes by itself unless something
 * that was typed would be lost.
 */
@Component({
  selector: 'not-loaded',
  template: `
    @if (isComing()) {
      <div class="ui active centered inline loader"></div>
    } @else {
      <p role="alert">
        {{
          (isOutdated
            ? 'Kelvora s-a actualizat între timp. Salvează ce ai scris, apoi reîncarcă pagina.'
            : 'Pagina nu a putut fi încărcată. Verifică conexiunea la internet.'
          ) | i18n
        }}
      </p>
      <button type="button" class="ui button" (click)="reload()">{{ 'Încearcă din nou' | i18n }}</button>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: 1.5rem 1rem;
      text-align: center;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NotLoaded {
  private readonly newBuild = inject(NewBuild);
  private readonly status = inject(PlatformConnection).status;
  protected readonly isOutdated = untracked(this.status) === 'connected' && navigator.onLine;
  protected readonly isComing = signal(false);

  constructor() {
    // At once, or when the network is back.
    effect(() => {
      const isConnected = this.status() === 'connected';
      if (isConnected && !document.querySelector('form.ng-dirty')) this.isComing.set(this.newBuild.load());
    });
  }

  protected reload(): void {
    location.reload();
  }
}
