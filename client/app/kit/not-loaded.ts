import { ChangeDetectionStrategy, Component, effect, inject, signal } from '@angular/core';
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
    @if (state() === 'coming') {
      <div class="ui active centered inline loader"></div>
    } @else {
      <p role="alert">
        {{
          (state() === 'outdated'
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
  protected readonly state = signal<'coming' | 'outdated' | 'offline'>('coming');
  /** Then it has a newer build. */
  private readonly serverWasThere = this.newBuild.isThere();

  constructor() {
    // At once, and when the network is back.
    effect(() => {
      this.status();
      void this.loadAnew();
    });
  }

  private async loadAnew(): Promise<void> {
    const isTyping = !!document.querySelector('form.ng-dirty');
    const isComing = !isTyping && (await this.newBuild.load());
    this.state.set(isComing ? 'coming' : (await this.serverWasThere) ? 'outdated' : 'offline');
  }

  protected reload(): void {
    location.reload();
  }
}
