import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { UserHeading } from '../shared/user-heading';
import { UserDialog } from '../shared/user-dialog';

@Component({
  selector: 'ambassador-feature',
  template: `
    <kv-modal title="Funcție ambasador">
      <modal-content>
        <user-heading [user]="user()" />
        <div class="ui message">
          Funcția ambasador este:
          @if (isAmbassador()) {
            <b>ACTIVĂ</b>
            @if (since(); as since) {
              (de la {{ since | date: 'dd.MM.yyyy' }})
            }
          } @else {
            <b>INACTIVĂ</b>
          }
        </div>
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button
          type="button"
          class="ui {{ isAmbassador() ? 'negative' : 'primary' }} button"
          [busy]="toggleAmbassadorFeature"
          (click)="toggleAmbassadorFeature(isAmbassador())"
        >
          <i class="{{ isAmbassador() ? 'remove' : 'check' }} icon" aria-hidden="true"></i>
          {{ isAmbassador() ? 'Dezctivează' : 'Activează' }}
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, DatePipe, UserHeading, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AmbassadorFeatureComponent extends UserDialog {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);

  protected readonly isAmbassador = computed(() => !!this.user()?.patientProfile?.isAmbassador);
  protected readonly since = computed(() => this.user()?.patientProfile?.ambassadorActivationDate);

  protected readonly toggleAmbassadorFeature = this.action(async (userId, currentState: boolean) => {
    const isOn = await this.connection.call('toggleAmbassador', userId, currentState);
    this.toasts.success(`Funcția ambasador este ${isOn ? 'ACITVĂ' : 'INACITVĂ'}!`);
  }, 'Funcția ambasador nu a putut fi schimbată.');
}
