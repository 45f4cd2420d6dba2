/*
 * Lets an administrator write to a user and choose the channels for the message. A call to write
 * stores the request and the user's id; an effect opens the modal once the subscription for that
 * user is ready. The channels are derived from the request and the user's consents, and remain
 * editable. Sending goes through the notifier, and the dialog closes only on success.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  input,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { formValue } from '@app/kit/form/form-value';
import { KV_MODAL } from '@app/kit/modal/modal';
import type { NotificationChannels } from '@model/contract/notifications';
import { isEqual } from '@model/ddp/ejson';
import type { Question } from '@model/records/question';
import { referenceOf } from '@model/rules/anonymous-id';
import { phoneOf } from '@model/rules/phone-of';
import { UserDialog } from './user-dialog';
import { isOnAnyChannel, NotificationChannelsComponent } from './notification-channels';
import { notifier } from './notifier';
import { UserHeading } from './user-heading';

/**
 * Describes one notification to write. Each request should be a new object, because its identity
 * decides whether the chosen channels start afresh.
 */
export interface NotificationRequest {
  userId: string;
  message?: string | null;
  /** The text that precedes the message in the notification. */
  sender?: string;
  link?: string | null;
  linkLabel?: string;
  /** The reference code of the question that the notification is about. */
  reference?: string;
}

export const aboutQuestion = (question: Question) => ({
  link: `conversations/${question._id}`,
  linkLabel: 'Deschide conversația',
  reference: referenceOf(question),
});

@Component({
  selector: 'notify-dialog',
  templateUrl: './notify-dialog.html',
  styles: `
    notification-channels {
      flex: 0 0 100%;
    }
  `,
  imports: [
    BusyDirective,
    FormField,
    NotificationChannelsComponent,
    ReactiveFormsModule,
    UserHeading,
    ...KV_MODAL,
  ],
  host: { '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NotifyDialog extends UserDialog {
  private readonly notify = notifier();

  readonly title = input('Notifică utilizator');
  readonly showsUser = input(true);
  readonly offersSms = input(true);

  private readonly request = signal<NotificationRequest | undefined>(undefined);

  protected readonly longestMessage = 5000;
  protected readonly form = new FormGroup({
    subject: textControl(),
    message: textControl([Validators.required, Validators.maxLength(this.longestMessage)]),
  });
  protected readonly message = formValue(this.form.controls.message);

  /**
   * Compared by content, so an update of the user's record that leaves the consents alone doesn't
   * recompute the channels and undo a manual choice of e-mail or SMS.
   */
  private readonly consents = computed(() => this.user()?.marketingCommunicationOptions, { equal: isEqual });
  /**
   * False while the consents are unknown, even if there is a phone number.
   */
  protected readonly hasPhone = computed(() => !!this.consents() && !!phoneOf(this.user()));
  /** The chosen channels. E-mail and SMS follow the user's consents, which may change while the dialog is open. */
  protected readonly channels = linkedSignal<NotificationRequest | undefined, NotificationChannels>({
    source: this.request,
    // App and push start as true and survive a change of consents within the same request. E-mail
    // and SMS are computed again each time. With consents ['account'] and a phone, the result is
    // email true and sms false; without known consents, e-mail is on and SMS is off.
    computation: (request, last) => {
      const consents = request && this.consents();
      const { app, push } = last && last.source === request ? last.value : { app: true, push: true };
      const channels = { app, push, email: !consents || consents.includes('account') };
      // Leaving out the sms key, instead of setting it to false, also removes its switch.
      if (!this.offersSms()) return channels;
      return { ...channels, sms: this.hasPhone() && !!consents?.includes('account-sms') };
    },
  });
  /**
   * Repeats the form's length rules as a signal and adds the rule that at least one channel must
   * be on.
   */
  protected readonly formsAreValid = computed(
    () => !!this.message() && this.message().length <= this.longestMessage && isOnAnyChannel(this.channels()),
  );

  constructor() {
    super();
    // Waits for the subscription so that the modal opens with the user's data loaded. Showing it
    // is untracked, so signals read by the modal don't run this effect again.
    effect(() => {
      if (this.userId() && this.subscription.ready()) {
        untracked(() => this.modal().show({ allowMultiple: true }));
      }
    });
  }

  /**
   * Doesn't show the modal itself, as the effect does that. Opening by id alone starts with an
   * empty message.
   */
  override open(userId: string): void {
    this.write({ userId });
  }

  /**
   * Clears what was typed for the previous request, including the subject.
   */
  write(request: NotificationRequest): void {
    this.form.reset({ message: request.message ?? '' });
    this.request.set(request);
    this.userId.set(request.userId);
  }

  protected readonly notifyUser = this.action(async () => {
    // The request is set by write, which must therefore run before sending.
    const { userId, sender = '', link = null, linkLabel, reference } = this.request()!;
    const { subject, message } = this.form.getRawValue();
    // Joined without a separator, so the sender text must end with its own space or punctuation.
    // The length limit covers the message alone. An empty subject is replaced by this joined text.
    const text = sender + message;
    const isSent = await this.notify(
      userId,
      text,
      link,
      this.channels(),
      subject || text,
      linkLabel,
      reference,
    );
    // After a failure the dialog stays open with the text, ready for another attempt.
    if (isSent) this.modal().hide();
  }, 'Notificarea nu a putut fi trimisă.');
}
