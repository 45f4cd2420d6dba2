/*
 * Shows a scheduled event in a modal dialog and, if a step is given, asks for confirmation before
 * the event is executed or deleted. An event that is already in the local collection is shown
 * through open. For one that isn't, openAndSubscribe notes the ids, the effect waits until the
 * subscription is ready and then goes on through open with the delete step. On confirmation, the
 * step's entry in the table supplies the server method and the messages.
 */
import {
  ChangeDetectionStrategy,
  Component,
  effect,
  inject,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { ScheduledEvents } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { recordActions } from '@app/services/user-action';
import type { ScheduledEvent } from '@model/records/scheduled-event';
import { ScheduledEventType } from '@model/tables/scheduled-events';
import { RecordText } from '../shared/record-text';

/**
 * Everything in which the two steps differ. An empty note, icon or done text leaves that part out.
 * The const assertion keeps each method name as a literal type, which the typed server call needs.
 */
const steps = {
  execute: {
    title: 'Ești sigur că vrei să execuți evenimentul?',
    note: '',
    button: 'Execută',
    icon: '',
    colour: 'primary',
    method: 'executeEvent',
    done: 'Eveniment executat',
    refusal: 'Eroare la executia evenimentului!',
  },
  delete: {
    title: 'Ești sigur că vrei să ștergi evenimentul?',
    note: 'Se șterge acțiunea automată, nu consultația sau întrebarea.',
    button: 'Șterge',
    icon: 'close',
    colour: 'negative',
    method: 'deleteScheduledEvent',
    done: '',
    refusal: 'Evenimentul nu a fost șters',
  },
} as const;
type Step = (typeof steps)[keyof typeof steps];

@Component({
  selector: 'event-dialog',
  template: `
    @let step = this.step();
    <kv-modal [class]="step ? 'small' : ''" [title]="step?.title ?? 'Detalii event'">
      <modal-content>
        @if (step?.note; as note) {
          <p>{{ note }}</p>
        }
        <record-text [record]="events()" />
      </modal-content>
      <modal-actions>
        @if (step) {
          <button closesModal></button>
          <button type="button" class="ui {{ step.colour }} button" [busy]="confirm" (click)="confirm(step)">
            @if (step.icon) {
              <i class="{{ step.icon }} icon" aria-hidden="true"></i>
            }
            {{ step.button }}
          </button>
        } @else {
          <button closesModal class="primary"><i class="check icon" aria-hidden="true"></i>Închide</button>
        }
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, RecordText, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EventDialog {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly modal = viewChild.required(KvModalComponent);

  /**
   * Emitted after either step has succeeded, and also when open finds that the event is gone.
   */
  readonly deleted = output();

  /**
   * Holds the single event on show. It is a list because that is what the template passes to
   * record-text.
   */
  protected readonly events = signal<readonly ScheduledEvent[]>([]);
  /**
   * Undefined means that the event is only being looked at, so the dialog offers nothing but a
   * button to close it.
   */
  protected readonly step = signal<Step | undefined>(undefined);

  private readonly questionId = signal<string | undefined>(undefined);
  /** The id of the event to open once the question's events have loaded. */
  private readonly awaitedId = signal<string | undefined>(undefined);
  /**
   * The arguments are a function, so they follow questionId. Only events of this one type are
   * requested.
   */
  private readonly subscription = subscribeTo('scheduledEventsByQuestionId', () => [
    ScheduledEventType.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT,
    this.questionId(),
  ]);

  constructor() {
    // Depends on the awaited id and on the subscription, so it runs again when either changes and
    // goes on once both are there.
    effect(() => {
      const eventId = this.awaitedId();
      if (!eventId || !this.subscription.ready()) return;
      // Without untracked, signals read inside open would become dependencies of this effect and
      // could run it again.
      untracked(() => {
        // Cleared first, so that a later change of the subscription doesn't open the same event a
        // second time.
        this.awaitedId.set(undefined);
        this.open(eventId, 'delete');
      });
    });
  }

  /**
   * The event must already be in the local collection. Without a step the dialog only shows
   * details.
   */
  open(eventId: string, step?: keyof typeof steps): void {
    const event = ScheduledEvents.get(eventId);
    if (!event) {
      this.deleted.emit();
      return this.toasts.info('Evenimentul nu mai există.');
    }
    this.events.set([event]);
    this.step.set(step && steps[step]);
    this.modal().show({ allowMultiple: true });
  }

  /**
   * Only notes what is wanted; the effect opens the dialog later. A second call before the events
   * have arrived replaces the awaited event.
   */
  openAndSubscribe(eventId: string, questionId: string): void {
    this.questionId.set(questionId);
    this.awaitedId.set(eventId);
  }

  /**
   * The first function names the event, whose id then reaches both callbacks ahead of the step
   * from the button. On failure the toast shows the server's reason, or else its message, together
   * with the step's refusal text.
   */
  protected readonly confirm = recordActions(() => this.events()[0]?._id)(
    async (eventId, { method, done }: Step) => {
      await this.connection.call(method, eventId);
      // During the server call, the dialog may have been opened for another event.
      if (this.events()[0]!._id === eventId) this.modal().hide();
      this.deleted.emit();
      // The delete step has an empty text here, so it ends without a toast.
      if (done) this.toasts.success(done);
    },
    ({ reason, message = '' }, _eventId, { refusal }) => this.toasts.error(reason ?? message, refusal),
  );
}
