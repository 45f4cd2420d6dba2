import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { Users } from '@app/data/collections';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { listedUsers } from '@model/rules/panel-lists';
import { panelList } from '../shared/panel-list';
import { PanelRow, PanelTable } from '../shared/panel-table';
import { UserDetailsComponent } from './user-details';

/** The accounts of one role. */
@Component({
  selector: 'users-panel',
  template: `
    <h1 class="visually-hidden">Utilizatori</h1>
    <panel-table searchHint="Caută utilizator ..." [columns]="['Nume', 'Detalii', 'Acțiuni']">
      <tr *panelRow="let user of list">
        <td>{{ user | displayName }}</td>
        <td></td>
        <td>
          <button
            type="button"
            class="ui icon button"
            [attr.aria-label]="'Vezi detalii pentru ' + (user | displayName)"
            (click)="details.open(user._id)"
          >
            <i class="file alternate outline icon" aria-hidden="true"></i>
          </button>
        </td>
      </tr>
    </panel-table>
    <user-details #details />
  `,
  imports: [DisplayNamePipe, PanelRow, PanelTable, UserDetailsComponent],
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
}
