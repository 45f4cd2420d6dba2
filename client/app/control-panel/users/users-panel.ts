import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { Users } from '@app/data/collections';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { listedUsers } from '@model/rules/panel-lists';
import { panelList } from '../shared/panel-list';
import { PanelRow, PanelTable } from '../shared/panel-table';
import { UserNotifyComponent } from '../shared/user-notify';
import { AmbassadorFeatureComponent } from './ambassador-feature';
import { BulkContactSyncComponent } from './bulk-contact-sync';
import { ContactSyncComponent } from './contact-sync';
import { DoctorCommitTransferComponent } from './doctor-commit-transfer';
import { FreeCharactersFeatureComponent, FreePriorityFeatureComponent } from './free-feature';
import { UserDeleteComponent } from './user-delete';
import { UserDetailsComponent } from './user-details';
import { UserImpersonateComponent } from './user-impersonate';
import { UserRow } from './user-row';

/** The accounts of one role. */
@Component({
  selector: 'users-panel',
  template: `
    <h1 class="visually-hidden">Utilizatori</h1>
    <panel-table searchHint="Caută utilizator ..." [columns]="['Nume', 'Detalii', 'Acțiuni']">
      @if (contactRole(); as role) {
        <button
          type="button"
          class="ui icon button"
          kvTooltip="Sincronizare contacte"
          (click)="bulkContactSync.open(role)"
        >
          <i class="exchange icon" aria-hidden="true"></i>
        </button>
      }
      <tr *panelRow="let user of list" [userRow]="user" (opened)="dialogs[$event].open(user._id)"></tr>
    </panel-table>
    <ambassador-feature #ambassador />
    <bulk-contact-sync #bulkContactSync />
    <contact-sync #contactSync />
    <doctor-commit-transfer #transfer />
    <free-characters-feature #freeCharacters />
    <free-priority-feature #freePriority />
    <user-delete #deletion />
    <user-details #details />
    <user-impersonate #impersonate />
    <user-notify #notify />
    @let dialogs =
      {
        ambassador: ambassador,
        contactSync: contactSync,
        delete: deletion,
        details: details,
        freeCharacters: freeCharacters,
        freePriority: freePriority,
        impersonate: impersonate,
        notify: notify,
        transfer: transfer,
      };
  `,
  imports: [
    KvTooltipDirective,
    PanelRow,
    PanelTable,
    UserRow,
    AmbassadorFeatureComponent,
    BulkContactSyncComponent,
    ContactSyncComponent,
    DoctorCommitTransferComponent,
    FreeCharactersFeatureComponent,
    FreePriorityFeatureComponent,
    UserDeleteComponent,
    UserDetailsComponent,
    UserImpersonateComponent,
    UserNotifyComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UsersPanelComponent {
  private readonly accounts = inject(Accounts);

  protected readonly list = panelList({
    filters: {
      role: { choices: { patient: 'Pacienți', doctor: 'Doctori', admin: 'Admini' }, fallback: 'patient' },
      activated: {
        choices: { false: 'Dezactivați', true: 'Activați' },
        fallback: 'false',
        isOptional: true,
        isOffered: ({ role }) => role === 'doctor',
      },
      patientType: {
        choices: { all: 'Toți', ambassadors: 'Ambasadori' },
        fallback: 'all',
        isOptional: true,
        isOffered: ({ role }) => role === 'patient',
      },
    },
    publication: 'users',
    args: ({ role, activated, patientType, search }, skip, limit) => [
      role,
      activated,
      patientType,
      search,
      skip,
      limit,
    ],
    count: 'usersCount',
    countArgs: ({ role, search, activated, patientType }) => [role, search, activated, patientType],
    records: Users,
    // The administrator's own record is always here.
    belongs: (user, filter) => user._id !== this.accounts.userId() || listedUsers(filter)(user),
  });

  /** Whose contacts the e-mail service knows. */
  protected readonly contactRole = computed(() => {
    const { role } = this.list.chosen();
    return role === 'admin' ? undefined : role;
  });
}
