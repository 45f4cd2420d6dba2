/*
 * Keeps the state of one edit of a doctor's own practice settings, from filling the form to saving
 * or discarding it. Three versions are in play: the form's current values, the snapshot in
 * `filled` from which the edit started, and the live record in `practice`. Comparing them tells
 * whether there are unsaved edits and whether the record has moved on meanwhile. Saving merges all
 * three through `practiceToSave` and then refills the form, which makes the record the new
 * starting point.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AsyncValidatorFn, FormControl } from '@angular/forms';
import { Router } from '@angular/router';
import { onFirstValue } from '@app/data/on-first-value';
import { PlatformConnection } from '@app/data/platform-connection';
import { formValue } from '@app/kit/form/form-value';
import { confirmation } from '@app/kit/modal/confirmation';
import { Toasts } from '@app/kit/toast/toasts';
import { cachedFlag } from '@app/services/feature-flag';
import { ownDoctorProfile } from '@app/services/own-doctor';
import { userAction } from '@app/services/user-action';
import { isEqual } from '@model/ddp/ejson';
import { PlatformError } from '@model/ddp/messages';
import { takesQuestions } from '@model/rules/question-doctors';
import { catchError, from, map, of, switchMap, timer } from 'rxjs';
import { practiceErrors } from './practice-errors';
import { practiceForm, practiceToSave } from './practice-form';

/**
 * Angular drops a pending async validation when the field changes again, so only a username left
 * alone for this long is sent to the server.
 */
const USERNAME_CHECK_DELAY_MS = 1000;

/**
 * A row of the tariff list. `price` is the form's own control, not a copy, so an input bound to it
 * edits the form directly.
 */
export interface PracticeService {
  name: string;
  placeholder: string;
  price: FormControl<number | null>;
  hint: string;
  isNew?: boolean;
}

/**
 * Has no `providedIn`, so a route or component must provide it; everything below that provider
 * shares one store and therefore one form.
 */
@Injectable()
export class PracticeSettingsStore {
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);
  private readonly toasts = inject(Toasts);
  private readonly confirm = confirmation();
  private readonly profile = ownDoctorProfile();

  readonly practice = computed(() => this.profile()?.virtualPractice);
  /**
   * Also decides what is saved: `practiceToSave` leaves the phone and video settings out unless
   * the stored practice already has them.
   */
  readonly hasRemoteConsultation = computed(() => !!this.practice()?.remoteConsultation);

  private readonly videoMeetingsFlag = cachedFlag('videoMeetingsFlag');
  private readonly offersVideoMeetings = computed(
    () => !!this.profile()?.videoMeeting && this.videoMeetingsFlag(),
  );
  /** True if patients can book video meetings, even while the practice is closed. */
  readonly canBeBooked = computed(() => this.offersVideoMeetings() && takesQuestions(this.profile()));

  /** The stored settings from which the current edit started. */
  private readonly filled = signal(this.practice());
  /**
   * `value` and `event` are bound to this instance, so `refill` changes its contents instead of
   * building another form.
   */
  readonly form = practiceForm(this.filled());
  readonly value = formValue(this.form);
  /**
   * Goes through `practiceForm` so that missing fields get the same defaults as in the live form.
   * A price that was never stored is null on both sides and doesn't count as an edit.
   */
  private readonly before = computed(() => practiceForm(this.filled()).getRawValue());
  /** The stored username, if the doctor has entered a different one. */
  readonly formerUsername = computed(() => {
    const { username } = this.before();
    return username !== this.value().username ? username : '';
  });
  /** True if another device has changed the settings since this page opened or last saved them. False while it saves. */
  readonly isOutdated = computed(
    () =>
      !this.updateDoctorProfile.isBusy() &&
      !isEqual(practiceForm(this.practice()).getRawValue(), this.before()),
  );
  /**
   * The form's `valid` and `touched` are plain properties that signals can't track. A computed
   * that reads them calls this signal first, so that it runs again after each form event.
   */
  private readonly event = toSignal(this.form.events);
  private isEnded = false;
  /** Also false while the server checks the username. */
  readonly isValid = computed(() => (this.event(), this.form.valid));
  /**
   * Touching a phone or video consultation field doesn't count here.
   */
  readonly isTouched = computed(() => {
    this.event();
    const { remoteConsultation } = this.form.controls;
    return Object.values(this.form.controls).some((part) => part !== remoteConsultation && part.touched);
  });

  /**
   * The two question prices are listed in any case. A consultation needs both the stored
   * `remoteConsultation` and its switch turned on in the form, so its row comes and goes while the
   * doctor edits. The zero check for the first hint is strict: an empty price is null and shows no
   * hint.
   */
  readonly services = computed((): PracticeService[] => {
    const { basePrice, followupPrice, remoteConsultation } = this.form.controls;
    const { phoneCall, videoCall } = remoteConsultation.controls;
    const { remoteConsultation: offered, basePrice: firstPrice } = this.value();
    const services = [
      {
        name: 'Prima întrebare',
        placeholder: 'Preț de bază',
        price: basePrice,
        hint: firstPrice === 0 ? 'Prima din fiecare conversație, nu doar prima a pacientului.' : '',
      },
      {
        name: 'Întrebare suplimentară',
        placeholder: 'Preț întrebare suplimentară',
        price: followupPrice,
        hint: this.offersVideoMeetings()
          ? 'După un răspuns, la acest preț se pot rezerva și orele din pagina „Consultații video”.'
          : '',
      },
      {
        name: 'Consultație telefonică',
        placeholder: 'Preț consultație prin telefon',
        price: phoneCall.controls.price,
        hint: '',
        isNew: true,
        isOffered: this.hasRemoteConsultation() && offered.phoneCall.enabled,
      },
      {
        name: 'Consultație video',
        placeholder: 'Preț consultație video',
        price: videoCall.controls.price,
        hint: '',
        isNew: true,
        isOffered: this.hasRemoteConsultation() && offered.videoCall.enabled,
      },
    ];
    // Rows that don't set `isOffered` count as offered.
    return services.filter(({ isOffered = true }) => isOffered);
  });

  readonly updateDoctorProfile = userAction(
    async () => {
      const { username } = this.form.controls;
      // Compares with the snapshot, so a save that leaves the username alone skips the extra
      // server call.
      const isChanged = username.value !== this.filled()?.username;
      // A failing call stops the save here, whereas the field's own validator treats it as
      // acceptance.
      if (isChanged && (await this.connection.call('virtualPracticeUsernameExists', username.value))) {
        // Marks the field in addition to failing the action. The error lasts until the field is
        // next validated, so typing another name clears it.
        username.setErrors({ usernametaken: true });
        throw new PlatformError(409, practiceErrors.username.usernametaken);
      }
      // The arguments come from a function of `withEdits`: true gives the merge of form, snapshot
      // and record, false gives the stored settings without the doctor's edits.
      await this.connection.callFromRecords('updateDoctorProfile', (withEdits) => [
        { virtualPractice: practiceToSave(this.form, this.filled(), this.practice(), withEdits) },
      ]);
      // Reached only after the call has succeeded; a failed save leaves the form and its edits as
      // they were.
      this.refill();
      return () => this.endEdit();
    },
    ({ reason, message = '' }) =>
      this.toasts.warning(reason ?? message, 'Nu s-au putut salva modificările', { timeOut: 8000 }),
  );

  constructor() {
    const { username } = this.form.controls;
    // Added here and not in `practiceForm`, so that the forms built merely for comparison never
    // call the server.
    username.addAsyncValidators(this.validateUsernameViaServer);
    // Adding a validator doesn't run it. This call does, for the username that is already filled
    // in.
    username.updateValueAndValidity();
    // After a page reload, the doctor's record may arrive later.
    if (!this.profile()) onFirstValue(this.profile, () => this.refill());
  }

  /** Discards unsaved changes and leaves the page. */
  endEdit(): Promise<boolean> {
    // Must be set before navigating: from then on `isDone` is true and `mayLeave` doesn't ask,
    // even if the form still holds edits.
    this.isEnded = true;
    return this.router.navigateByUrl('/profile/overview');
  }

  /** Shows the saved settings: the doctor may stay on the page and edit them again. */
  private refill(): void {
    const stored = practiceForm(this.practice());
    // The snapshot has to move together with the form. Otherwise the freshly filled values would
    // look like edits in `isDone`.
    this.filled.set(this.practice());
    // `reset` also makes the form pristine and untouched, but it doesn't add or remove rows of a
    // form array, which is another reason to replace the codes below.
    this.form.reset(stored.getRawValue());
    // Set the codes last, because `reset` would hide the errors of stored codes that are invalid.
    this.form.setControl('discountCodes', stored.controls.discountCodes);
  }

  /**
   * Compares values, so an edit that was typed and then undone doesn't count as unsaved.
   */
  isDone(): boolean {
    return this.isEnded || isEqual(this.value(), this.before());
  }

  async mayLeave(): Promise<boolean> {
    return (
      this.isDone() ||
      this.confirm({
        title: 'Ai modificări nesalvate',
        text: 'Dacă pleci de pe această pagină, ele se pierd.',
        yes: 'Renunță la modificări',
        no: 'Rămâi pe pagină',
        isDangerous: true,
      })
    );
  }

  /** Accepts the username if the server call fails, because `updateDoctorProfile` checks the username again. */
  private readonly validateUsernameViaServer: AsyncValidatorFn = ({ value }) =>
    timer(USERNAME_CHECK_DELAY_MS).pipe(
      switchMap(() => from(this.connection.call('virtualPracticeUsernameExists', value))),
      map((isTaken) => (isTaken ? { usernametaken: true } : null)),
      catchError(() => of(null)),
    );
}
