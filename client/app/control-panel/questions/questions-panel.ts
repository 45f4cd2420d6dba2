/*
 * Page of the control panel that lists questions, with filters, search and paging, and hosts the
 * dialogs that work on them. The list loads a page of records, and two further loads depend on it:
 * the group information for questions to the first available doctor, and the records of the
 * doctors named on the page. A row reports what was clicked, and the template opens the matching
 * dialog with that question's id.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { methodResource } from '@app/data/method-resource';
import { Questions } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { doctorsNamedIn } from './question-labels';
import { dynamicDoctor } from '@model/tables/pseudo-doctors';
import { newestFirst } from '@model/rules/sort-order';
import { FreeQuestionCodeComponent } from '../codes/free-question-code';
import { EventDialog } from '../events/event-dialog';
import { panelList } from '../shared/panel-list';
import { PanelRow, PanelTable } from '../shared/panel-table';
import { QuestionNotifyComponent } from '../shared/question-notify';
import { FeedbackViewComponent } from './feedback-view';
import { QuestionAssignComponent } from './question-assign';
import { QuestionConfirmation } from './question-confirmation';
import { QuestionDetailsComponent } from './question-details';
import { QuestionNoteComponent } from './question-note';
import { QuestionRow } from './question-row';
import { ThumbViewComponent } from './thumb-view';

/**
 * The name emitted by a row is used as a key of the dialogs map, so the map must cover every
 * QuestionDialogName but 'free', which opens through a method of its own. Deleting an event
 * reloads the group information, because the rows show its counts and event id.
 */
@Component({
  selector: 'questions-panel',
  template: `
    <h1>Întrebări</h1>
    <panel-table
      searchIconFirst
      searchHint="Caută întrebare ..."
      [columns]="['Pacient', 'Întrebare', 'Detalii', 'Doctori asignați', 'Acțiuni']"
    >
      <tr
        *panelRow="let question of list"
        [questionRow]="question"
        [groups]="questionsGroupsInfo.value()?.[question._id]"
        (eventDeletionWanted)="event.openAndSubscribe($event, question._id)"
        (opened)="
          $event === 'free' ? free.showModalByQuestionId(question._id) : dialogs[$event].open(question._id)
        "
      ></tr>
    </panel-table>
    <feedback-view #feedback />
    <free-question-code-generate #free />
    <question-assign #assign />
    <question-confirmation #deletion of="delete" />
    <question-confirmation #end of="end" />
    <question-confirmation #refund of="refund" />
    <question-details #details />
    <question-note #note />
    <question-notify #notify />
    <event-dialog #event (deleted)="questionsGroupsInfo.reload()" />
    <thumb-view #thumbs />
    @let dialogs = { assign, deletion, details, end, feedback, note, notify, refund, thumbs };
  `,
  imports: [
    PanelRow,
    PanelTable,
    QuestionRow,
    EventDialog,
    FeedbackViewComponent,
    FreeQuestionCodeComponent,
    QuestionAssignComponent,
    QuestionConfirmation,
    QuestionDetailsComponent,
    QuestionNoteComponent,
    QuestionNotifyComponent,
    ThumbViewComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class QuestionsPanelComponent {
  /**
   * The filter values are strings, including 'true' and 'false'. The fallbacks select questions
   * that are neither assigned nor answered, paid or free.
   */
  protected readonly list = panelList({
    filters: {
      assigned: {
        name: 'Asignare',
        choices: { all: 'Toate', false: 'Neasignate', true: 'Asignate' },
        fallback: 'false',
      },
      answered: {
        name: 'Răspuns',
        choices: { all: 'Toate', false: 'Fără răspuns', true: 'Cu răspuns' },
        fallback: 'false',
      },
      type: { name: 'Plată', choices: { all: 'Toate', paid: 'Plătite', free: 'Gratuite' }, fallback: 'all' },
    },
    publication: 'control-panel-questions',
    // The values are passed by position, so their order has to match what the publication expects;
    // the paging values come last.
    args: ({ assigned, answered, type, search }, ...page) => [assigned, answered, type, search, ...page],
    count: 'controlPanelQuestionsCount',
    // Takes the same filters in the same order as the publication. If the two differed, the page
    // count wouldn't fit the list.
    countArgs: ({ assigned, answered, type, search }) => [assigned, answered, type, search],
    records: Questions,
    order: newestFirst,
  });

  /**
   * Gives the records of the whole page as soon as one of them was sent to the dynamic doctor, and
   * undefined otherwise or while the list is loading. It also triggers the reload of the group
   * information below.
   */
  private readonly dynamicQuestions = computed(() =>
    this.list.records()?.some(({ chosenDoctor }) => chosenDoctor === dynamicDoctor._id)
      ? this.list.records()
      : undefined,
  );
  /** Loaded only if a question on this page was sent to "the first available doctor". */
  protected readonly questionsGroupsInfo = methodResource(
    'getQuestionsGroupsAssignedInfo',
    () => [this.dynamicQuestions()?.map(({ _id }) => _id)],
    { reloadOn: this.dynamicQuestions },
  );

  constructor() {
    // Loads the doctors that the rows look up for names, pictures and states; without it those
    // stay blank.
    subscribeTo('doctorsPanel', () => {
      const doctorIds = new Set(this.list.records()?.flatMap(doctorsNamedIn));
      // The set removes doctors named more than once, and sorting makes the arguments the same for
      // the same doctors in whatever order the questions come. With no doctors the function gives
      // null instead of an empty list.
      return doctorIds.size ? [[...doctorIds].sort()] : null;
    });
  }
}
