/*
 * Lists scheduled events in the control panel, with filters by type and state, a search by code
 * and actions on each row. One panelList description ties together the filters, the publication
 * that brings the records, the method that counts them and their order, and the template draws its
 * rows from the result. The row buttons share a single event dialog, which they open with the
 * event's id and, for executing or deleting, the name of the step.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { ScheduledEvents, Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { IconButton } from '@app/kit/icon-button';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { fullName } from '@model/rules/full-name';
import { nextDueFirst } from '@model/rules/sort-order';
import { ScheduledEventType } from '@model/tables/scheduled-events';
import { panelList } from '../shared/panel-list';
import { PanelRow, PanelTable } from '../shared/panel-table';
import { EventDialog } from './event-dialog';

/**
 * Shows a user's full name and subscribes to that user itself, so a row needs to know only the id.
 * The zero-width space in front gives the element a line of text even while the name is empty, so
 * the row keeps its height when the name arrives.
 */
@Component({
  selector: 'event-author',
  template: '{{ name() }}',
  styles: `
    :host::before {
      content: '\\200b';
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EventAuthor {
  /**
   * Undefined is allowed because an event may have no createdBy.
   */
  readonly userId = input.required<string | undefined>();
  /**
   * The arguments are a function, so the input is read after it has been set and the subscription
   * follows a changed id.
   */
  private readonly subscription = subscribeTo('user', () => [this.userId()]);
  /**
   * Stays empty until the subscription is ready, so no name is worked out for a user who hasn't
   * arrived yet.
   */
  protected readonly name = computed(() =>
    this.subscription.ready() ? fullName(Users.get(this.userId())) : '',
  );
}

/**
 * A short alias for the computed keys in the filter below.
 */
const type = ScheduledEventType;

@Component({
  selector: 'scheduled-events',
  template: `
    <h1>Evenimente</h1>
    <panel-table
      searchHint="Caută cod ..."
      [columns]="['Tip', 'Utilizator', 'Data initializare', 'Data executare', 'Acțiuni']"
    >
      <tr *panelRow="let event of list">
        <td>{{ event.properties?.type }}</td>
        <td><event-author class="name" [userId]="event.createdBy" /></td>
        <td>
          <span class="on-phones">Inițializat: </span>{{ event.initializedAt | date: 'dd.MM.yyyy, HH:mm' }}
        </td>
        <td>
          <span class="on-phones">Execuție: </span>{{ event.executionDate | date: 'dd.MM.yyyy, HH:mm' }}
        </td>
        <td>
          <div class="actions">
            <button
              iconButton="file alternate outline"
              kvTooltip="Vezi detalii"
              (click)="dialog.open(event._id)"
            ></button>
            @if (list.values()?.executed === 'false') {
              <button
                iconButton="bolt"
                kvTooltip="Executa eveniment"
                (click)="dialog.open(event._id, 'execute')"
              ></button>
            }
            <button
              class="basic negative"
              iconButton="close"
              kvTooltip="Sterge eveniment"
              (click)="dialog.open(event._id, 'delete')"
            ></button>
          </div>
        </td>
      </tr>
    </panel-table>

    <event-dialog #dialog />
  `,
  styles: `
    @media (min-width: 768px) {
      .on-phones {
        display: none;
      }
    }
  `,
  imports: [KvTooltipDirective, IconButton, DatePipe, EventAuthor, EventDialog, PanelRow, PanelTable],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class ScheduledEventsComponent {
  /**
   * The filter values are texts, so the state is 'false' or 'true' and not a boolean. That is why
   * the template compares with 'false' before it offers the button that executes an event. By
   * default the list shows events still waiting, of the expired conversation type. The satisfies
   * clause makes the compiler demand an entry for each event type, so a type added to the table
   * must be added here before the code builds again.
   */
  protected readonly list = panelList({
    filters: {
      type: {
        name: 'Fel',
        choices: {
          [type.CONVERSATION_EXPIRY_NOTIFICATION]: 'Conversație expirată',
          [type.DOCUMENT_EXPIRY_NOTIFICATION]: 'Documente',
          [type.FIRST_QUESTION_NOTIFICATION]: 'Prima întrebare',
          [type.NEW_USER_SURVEY_NOTIFICATION]: 'NPS',
          [type.USER_ANXIETIES_SURVEY_NOTIFICATION]: 'User Anxieties',
          [type.DOCTOR_FEEDBACK_SURVEY_NOTIFICATION]: 'Doctor Feedback',
          [type.PROMOTERS_REFERRAL_NOTIFICATION]: 'Promoter Ref. [DEPREC.]',
          [type.TIME_EXCEEDED_NOTIFICATION]: 'Time Exceeded',
          [type.NUDGE_NOTIFICATION]: 'Nudge',
          [type.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT]: 'Dynamic Questions',
          [type.VIDEO_MEETING_NOTIFICATIONS]: 'VIDEO MEETING NOTIFICATIONS',
          [type.SURVEY_NOTIFICATION]: '',
          [type.REMOTE_CONSULTATION_NOTIFICATION]: '',
        } satisfies Record<ScheduledEventType, string>,
        fallback: type.CONVERSATION_EXPIRY_NOTIFICATION,
      },
      executed: { name: 'Stare', choices: { false: 'În așteptare', true: 'Executat' }, fallback: 'false' },
    },
    clearsSearch: true,
    publication: 'scheduled-events',
    // The publication takes its arguments by position: type, state, search text and then the
    // values for the page. Changing the order here would send a value in the wrong place.
    args: ({ type, executed, search }, ...page) => [type, executed, search, ...page],
    count: 'scheduledEventsCount',
    // The counting method takes the search text before the state, unlike the publication, so the
    // two functions can't be merged. It gets no values for the page.
    countArgs: ({ type, search, executed }) => [type, search, executed],
    records: ScheduledEvents,
    order: nextDueFirst,
  });
}
