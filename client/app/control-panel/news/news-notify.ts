/*
 * Dialog that sends a notification about a news item to chosen online doctors. The parent calls
 * open with the item, which sets the id, the suggested message and the channels before the dialog
 * appears. The send button stays disabled until there is a doctor, a message and a channel, and
 * sending works on the values as they were at the click.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal, viewChild } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { DoctorsNews } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { DoctorSelect } from '@app/doctor-profile/doctor-select';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { formValue } from '@app/kit/form/form-value';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { recordActions } from '@app/services/user-action';
import type { NotificationChannels } from '@model/contract/notifications';
import type { DoctorsNewsItem } from '@model/records/doctors-news-item';
import { romanianCount } from '@model/rules/counting';
import { isOnAnyChannel, NotificationChannelsComponent } from '../shared/notification-channels';
import { onlineDoctors } from '../shared/online-doctors';

/**
 * Starting state for each opening: the administrator has to choose a channel every time.
 */
const noChannel: NotificationChannels = { app: false, push: false, email: false };

@Component({
  selector: 'news-notify',
  template: `
    <kv-modal class="small" title="Notifică doctori" [isLocked]="notifyDoctors.isBusy()">
      <modal-content>
        @if (isHidden()) {
          <p class="ui warning message">Noutatea este ascunsă: doctorii nu o pot citi încă.</p>
        }
        <div class="ui form" [formGroup]="form">
          <form-field>
            <strong>Alege doctori</strong>
            <doctor-select
              [parts]="['category']"
              [doctors]="doctors() ?? []"
              [isLoading]="!doctors()"
              [control]="form.controls.doctorIds"
            />
            <small class="muted">Lista conține doar doctori care sunt ONLINE.</small>
            <button
              type="button"
              class="plain-button link"
              [disabled]="!doctors()"
              (click)="selectAllDoctors()"
            >
              Selectează tot
            </button>
            <button type="button" class="plain-button link" (click)="form.controls.doctorIds.setValue([])">
              Șterge tot
            </button>
          </form-field>
          <form-field label="Mesaj" placeholder="Text notificare">
            <textarea rows="4" formControlName="message"></textarea>
          </form-field>
          <div class="field">
            <strong>Platformă</strong>
            <notification-channels [(channels)]="channels" />
          </div>
        </div>
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button
          type="button"
          class="ui primary button"
          [disabled]="!isComplete()"
          [busy]="notifyDoctors"
          (click)="notifyDoctors()"
        >
          Trimite
        </button>
      </modal-actions>
    </kv-modal>
  `,
  styles: `
    small {
      display: block;
    }
    .plain-button {
      margin-right: 1rem;
    }
  `,
  imports: [
    BusyDirective,
    DoctorSelect,
    FormField,
    NotificationChannelsComponent,
    ReactiveFormsModule,
    ...KV_MODAL,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NewsNotify {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  protected readonly modal = viewChild.required(KvModalComponent);

  /**
   * Undefined until the first opening. Closing the dialog does not clear it.
   */
  private readonly newsId = signal<string | undefined>(undefined);
  /**
   * An item whose record is not loaded gives no warning, since its visibility is then unknown.
   */
  protected readonly isHidden = computed(() => {
    const item = DoctorsNews.get(this.newsId());
    return !!item && !item.isPublic;
  });
  /**
   * The condition becomes true with the first opening and stays true, as nothing here resets the
   * id. Until the doctors arrive, the list is undefined, which the template shows as loading.
   */
  protected readonly doctors = onlineDoctors('doctors', () => !!this.newsId());
  protected readonly form = new FormGroup({
    doctorIds: new FormControl<readonly string[]>([], { nonNullable: true }),
    message: textControl(),
  });
  /**
   * The form's value as a signal, so the computed values and the subscription follow what is
   * typed. The check after sending compares this object by identity, which relies on an edit
   * producing a new one.
   */
  private readonly typed = formValue(this.form);
  protected readonly channels = signal(noChannel);
  /**
   * All three parts are needed: two doctors and a message without a channel still give false.
   */
  protected readonly isComplete = computed(() => {
    const { doctorIds, message } = this.typed();
    return !!doctorIds.length && !!message && isOnAnyChannel(this.channels());
  });

  /**
   * Only the first chosen doctor is followed, and the subscription moves when another doctor
   * becomes first. With nobody chosen, the id is undefined.
   */
  constructor() {
    // If the server's response is lost, a doctor's record can show that the notifications were sent.
    subscribeTo('user', () => [this.typed().doctorIds[0]]);
  }

  /**
   * Fills everything again, so choices from the previous opening do not carry over. A title
   * "Gripa" gives the message "De actualitate: Gripa"; a missing title leaves only the prefix.
   */
  open({ _id, title = '' }: DoctorsNewsItem): void {
    this.newsId.set(_id);
    // Angular's setValue needs a value for every control and throws if one is missing, so a
    // control added to the form must be added here too.
    this.form.setValue({ doctorIds: [], message: `De actualitate: ${title}` });
    this.channels.set(noChannel);
    this.modal().show();
  }

  protected selectAllDoctors(): void {
    // Replaces the choice with the doctors online at this moment. Doctors who come online later
    // are not added.
    this.form.controls.doctorIds.setValue((this.doctors() ?? []).map(({ _id }) => _id));
  }

  /**
   * Tied to the id of the news item, so the busy state and the action belong to the item that is
   * open.
   */
  protected readonly notifyDoctors = recordActions(this.newsId)(async () => {
    // Kept for the whole action: the call, the comparison after it and the toast all use what was
    // typed at the click.
    const typed = this.typed();
    const { doctorIds, message } = typed;
    const channels = this.channels();
    await this.connection.call('notifyDoctors', doctorIds, message, channels);
    // The text may have been edited during the server call.
    if (this.typed() === typed) this.modal().hide();
    // Shown even if the dialog stays open. One doctor gives the short text; three doctors give the
    // text with the count.
    this.toasts.success(
      message,
      doctorIds.length > 1
        ? `Notificarea a fost trimisă la ${romanianCount(doctorIds.length)} doctori`
        : 'Notificarea a fost trimisă',
    );
  }, 'Doctorii nu au putut fi notificați.');
}
