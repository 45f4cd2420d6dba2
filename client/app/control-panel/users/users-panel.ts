/*
 * Lists the users of one role for administrators, with filters, search and pages, and holds the
 * dialogs that the rows open. A row emits a dialog name; the template finds the dialog in
 * `dialogs` and opens it with the user's id, so a single instance serves all rows. The chosen
 * filters feed the list's subscription and its count, and the ids of the listed users feed a
 * further subscription to their chats.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { IconButton } from '@app/kit/icon-button';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { listedUsers } from '@model/rules/panel-lists';
import { FreeQuestionCodeComponent } from '../codes/free-question-code';
import { DoctorSettingsComponent } from '../doctor-settings/doctor-settings';
import { panelList } from '../shared/panel-list';
import { OnboardNoteComponent } from '../shared/onboard-note';
import { PanelRow, PanelTable } from '../shared/panel-table';
import { UserNotifyComponent } from '../shared/user-notify';
import { AmbassadorFeatureComponent } from './ambassador-feature';
import { BulkContactSyncComponent } from './bulk-contact-sync';
import { ContactSyncComponent } from './contact-sync';
import { DoctorCommitTransferComponent } from './doctor-commit-transfer';
import { FreeCharactersFeatureComponent, FreePriorityFeatureComponent } from './free-feature';
import { UserChatComponent } from './user-chat';
import { UserDeleteComponent } from './user-delete';
import { UserDetailsComponent } from './user-details';
import { UserImpersonateComponent } from './user-impersonate';
import { UserRow } from './user-row';

/**
 * `gift` is left out of `dialogs` because its component is opened through `showModal` rather than
 * `open`. A new dialog needs its element, an entry in `dialogs` and a name in `UserDialogName`.
 */
@Component({
  selector: 'users-panel',
  template: `
    <h1>Utilizatori</h1>
    <panel-table searchHint="Caută utilizator ..." [columns]="['Nume', 'Detalii', 'Acțiuni']">
      @if (contactRole(); as role) {
        <button
          iconButton="exchange"
          kvTooltip="Sincronizare contacte"
          (click)="bulkContactSync.open(role)"
        ></button>
      }
      <tr
        *panelRow="let user of list"
        [userRow]="user"
        (opened)="$event === 'gift' ? gift.showModal(user._id) : dialogs[$event].open(user._id)"
      ></tr>
    </panel-table>
    <ambassador-feature #ambassador />
    <bulk-contact-sync #bulkContactSync />
    <contact-sync #contactSync />
    <doctor-commit-transfer #transfer />
    <doctor-settings #settings />
    <free-characters-feature #freeCharacters />
    <free-priority-feature #freePriority />
    <free-question-code-generate #gift />
    <onboard-note #note />
    <user-chat #chat />
    <user-delete #deletion />
    <user-details #details />
    <user-impersonate #impersonate />
    <user-notify #notify />
    @let dialogs =
      {
        ambassador,
        chat,
        contactSync,
        deletion,
        details,
        freeCharacters,
        freePriority,
        impersonate,
        note,
        notify,
        settings,
        transfer,
      };
  `,
  imports: [
    IconButton,
    KvTooltipDirective,
    PanelRow,
    PanelTable,
    UserRow,
    AmbassadorFeatureComponent,
    BulkContactSyncComponent,
    ContactSyncComponent,
    DoctorCommitTransferComponent,
    DoctorSettingsComponent,
    FreeCharactersFeatureComponent,
    FreePriorityFeatureComponent,
    FreeQuestionCodeComponent,
    OnboardNoteComponent,
    UserChatComponent,
    UserDeleteComponent,
    UserDetailsComponent,
    UserImpersonateComponent,
    UserNotifyComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class UsersPanelComponent {
  private readonly userId = inject(Accounts).userId;
  /**
   * `belongs` decides which loaded users are shown. Others need only the chosen role, but the
   * administrator's own record is held to the full filter and to page 1, as it could otherwise
   * turn up on every page of its role.
   */
  protected readonly list = panelList({
    filters: {
      role: {
        name: 'Rol',
        choices: { patient: 'Pacienți', doctor: 'Doctori', admin: 'Admini' },
        fallback: 'patient',
      },
      activated: {
        name: 'Starea contului',
        choices: { false: 'Dezactivați', true: 'Activați' },
        fallback: 'false',
        isOptional: true,
        // Only doctors are filtered by activation, with deactivated ones as the fallback. The
        // choices are the strings "false" and "true", not booleans.
        isOffered: ({ role }) => role === 'doctor',
      },
      patientType: {
        name: 'Ambasadori',
        choices: { all: 'Toți', ambassadors: 'Ambasadori' },
        isOptional: true,
        isOffered: ({ role }) => role === 'patient',
      },
    },
    publication: 'users',
    // The arguments are positional, with the paging values at the end, so their order is part of
    // the contract with the publication.
    args: ({ role, activated, patientType, search }, ...page) => [
      role,
      activated,
      patientType,
      search,
      ...page,
    ],
    count: 'usersCount',
    // The count takes the search text second, unlike the publication above; the two lists can't be
    // swapped or shared.
    countArgs: ({ role, search, activated, patientType }) => [role, search, activated, patientType],
    records: Users,
    // Other subscriptions may load users who don't belong to this list.
    belongs: (user, filter, page) =>
      !!user.roles?.includes(filter.role) &&
      (user._id !== this.userId() || (page === 1 && listedUsers(filter)(user))),
  });

  /**
   * Contacts are synchronised in bulk for patients or doctors. For administrators this is
   * undefined, which hides the button.
   */
  protected readonly contactRole = computed(() => {
    const { role } = this.list.chosen();
    return role === 'admin' ? undefined : role;
  });

  constructor() {
    // Passed as a function, so the ids are read when the subscription asks for them rather than
    // once in the constructor. Until the list has records, the argument is undefined.
    subscribeTo('currentUsersChats', () => [this.list.records()?.map(({ _id }) => _id)]);
  }
}
