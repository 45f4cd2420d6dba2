/*
 * Provides a general event dialog and three small components that use it to show, execute or
 * delete a scheduled event. They pass an id to the dialog, which looks the event up in the local
 * collection, keeps it and opens. On confirmation the dialog runs the act function it was given
 * and closes only if that succeeds. The delete component can also be asked for an event that
 * hasn't been loaded: it subscribes to the question's events first and opens the dialog when they
 * are ready.
 */
import {
  ChangeDetectionStrategy,
  Component,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { ScheduledEvents } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { refusalReason, userAction } from '@app/services/user-action';
import type { ScheduledEvent } from '@model/records/scheduled-event';
import type { ScheduledEventType } from '@model/tables/scheduled-events';
import { RecordText } from '../shared/record-text';

/** An event as it was when the dialog opened, and perhaps what can be done with it. */
@Component({
  selector: 'event-dialog',
  template: `
    <kv-modal [class]="yes() ? 'small' : ''" [title]="title()">
      <modal-content><record-text [record]="events()" /></modal-content>
      <modal-actions>
        @if (yes()) {
          <button closesModal></button>
          <button
            type="button"
            class="ui button"
            [class.primary]="!isDangerous()"
            [class.negative]="isDangerous()"
            [busy]="confirm"
            (click)="confirm()"
          >
            @if (isDangerous()) {
              <i class="close icon" aria-hidden="true"></i>
            }
            {{ yes() }}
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
  protected readonly modal = viewChild.required(KvModalComponent);

  readonly title = input.required<string>();
  /** On the button that goes ahead. */
  readonly yes = input('');
  /**
   * Changes only the look of the button, its colour and icon, not what confirming does.
   */
  readonly isDangerous = input(false);
  /**
   * Must be set whenever yes is, because confirm calls it without a check. It has to reject on
   * failure, since a resolved promise closes the dialog.
   */
  readonly act = input<(eventId: string) => Promise<unknown>>();
  /** The title of what is told when it failed. */
  readonly refusal = input('');

  /**
   * Filled by open before the dialog is shown. confirm takes the event's id from here.
   */
  protected readonly events = signal<readonly ScheduledEvent[]>([]);
  private readonly toasts = inject(Toasts);

  /**
   * If the event is no longer in the local collection, a toast says so and the dialog stays
   * closed.
   */
  open(eventId: string): void {
    const event = ScheduledEvents.get(eventId);
    if (!event) return this.toasts.info('Evenimentul nu mai există.');
    this.events.set([event]);
    this.modal().show();
  }

  /**
   * When act rejects, the line that hides the dialog is skipped, so the user can try again. The
   * refusal text is read inside a function because inputs aren't set yet when this field is
   * initialised.
   */
  protected readonly confirm = userAction(
    async () => {
      await this.act()!(this.events()[0]!._id);
      this.modal().hide();
    },
    refusalReason(() => this.refusal()),
  );
}

@Component({
  selector: 'scheduled-event-details',
  template: '<event-dialog title="Detalii event" />',
  imports: [EventDialog],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduledEventDetailsComponent {
  private readonly dialog = viewChild.required(EventDialog);
  open(eventId: string): void {
    this.dialog().open(eventId);
  }
}

@Component({
  selector: 'scheduled-event-execute',
  template: `<event-dialog
    title="Ești sigur că vrei să execuți evenimentul?"
    yes="Execută"
    refusal="Eroare la executia evenimentului!"
    [act]="execute"
  />`,
  imports: [EventDialog],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduledEventExecuteComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly dialog = viewChild.required(EventDialog);

  open(eventId: string): void {
    this.dialog().open(eventId);
  }

  /**
   * An arrow function, so that this still means the component when the dialog calls it through
   * act.
   */
  protected readonly execute = async (eventId: string) => {
    // The second function tells from the local collection whether the event has been executed. A
    // stored false stays false, and an event that isn't found gives undefined, which ?? turns into
    // true. With || an event still waiting would count as executed.
    await createOnce(
      () => this.connection.call('executeEvent', eventId),
      // What has been executed leaves the list.
      () => ScheduledEvents.get(eventId)?.executed ?? true,
    );
    this.toasts.success('Eveniment executat');
  };
}

@Component({
  selector: 'scheduled-event-delete',
  template: `<event-dialog
    title="Ești sigur că vrei să ștergi evenimentul?"
    yes="Șterge"
    refusal="Evenimentul nu a fost șters"
    [isDangerous]="true"
    [act]="delete"
  />`,
  imports: [EventDialog],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduledEventDeleteComponent {
  private readonly connection = inject(PlatformConnection);
  /**
   * Emitted after a deletion, and also when an awaited event turns out to be gone.
   */
  readonly deleted = output();
  private readonly dialog = viewChild.required(EventDialog);

  /** The event of a question that is asked for first, wherever no list has brought it. */
  private readonly awaited = signal<{ eventId: string; args: [ScheduledEventType, string] } | undefined>(
    undefined,
  );
  /**
   * Null while nothing is awaited. The event's id is kept apart from the arguments because the
   * publication is asked by event type and question only.
   */
  private readonly subscription = subscribeTo(
    'scheduledEventsByQuestionId',
    () => this.awaited()?.args ?? null,
  );

  constructor() {
    effect(() => {
      // Read outside untracked on purpose: this signal and the subscription's readiness are what
      // should run the effect again.
      const awaited = this.awaited();
      // Opening is untracked, so that what it reads, such as the collection, can't run the effect
      // again and reopen the dialog.
      if (awaited && this.subscription.ready()) untracked(() => this.openAwaited(awaited.eventId));
    });
  }

  open(eventId: string): void {
    this.dialog().open(eventId);
  }

  /**
   * When the event is missing, open only shows a toast. The lookup afterwards is what lets the
   * parent know as well.
   */
  private openAwaited(eventId: string): void {
    this.open(eventId);
    // A colleague, or the clock, was faster.
    if (!ScheduledEvents.get(eventId)) this.deleted.emit();
  }

  openAndSubscribe(eventId: string, eventType: ScheduledEventType, questionId: string): void {
    // A new object each time, so asking for the same event twice still changes the signal and runs
    // the effect.
    this.awaited.set({ eventId, args: [eventType, questionId] });
  }

  /**
   * Here the event's absence from the local collection is the sign that the deletion has taken
   * effect. The output is emitted before the dialog closes, because confirm hides it only after
   * this promise has resolved.
   */
  protected readonly delete = async (eventId: string) => {
    await createOnce(
      () => this.connection.call('deleteScheduledEvent', eventId),
      () => !ScheduledEvents.get(eventId),
    );
    this.deleted.emit();
  };
}
