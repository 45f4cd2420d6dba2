/*
 * Holds one consultation request: its form, the order built from it and the draft that outlives
 * the page. Form values become the signal `fields`, from which `value` derives the data for the
 * order and `draft` the data to keep. The constructor restores a draft before it starts keeping
 * one, then picks a kind of call if none was restored. The kind also decides whether the phone
 * number takes part in validation, so it must be changed through `setConsultationType()`.
 */
import { computed, effect, inject, Injectable, untracked } from '@angular/core';
import { FormArray, FormControl, FormGroup, Validators } from '@angular/forms';
import { phoneNumber, textControl } from '@app/kit/form/form-rules';
import { formValue } from '@app/kit/form/form-value';
import { OpenOrder } from '@app/payment/open-order';
import { askerFields } from '@app/question-wizard/patient-fields';
import { Drafts, keepDraft } from '@app/services/drafts';
import type { ConsultationDate } from '@model/records/video-meeting';
import { consultationLines } from '@model/rules/price-lines';
import { normalizePhone } from '@model/rules/normalize-phone';
import { HOME_ZONE } from '@model/rules/time-zones';
import { ConsultationKind, ConsultationTarget } from './consultation-target';
import { toHomeZone, revalidateTimes, restoredTimes, TimeRow } from './proposed-times';

@Injectable()
export class ConsultationRequest {
  private readonly drafts = inject(Drafts);
  private readonly target = inject(ConsultationTarget);

  readonly videoConsultationForm = this.newForm();
  private readonly fields = formValue(this.videoConsultationForm);
  readonly kind = computed(() => this.fields().voiceOrVideo);
  /**
   * Until a kind is chosen, the video offer is used.
   */
  readonly offer = computed(() => this.target.offers()[this.kind() ?? 'video']);
  readonly isComplete = computed(() => {
    // `valid` isn't a signal. Reading the fields makes this computation run again when the form's
    // value changes.
    this.fields();
    return this.videoConsultationForm.valid;
  });

  readonly value = computed(() => {
    // The phone number is passed on for a voice call and is undefined otherwise, even if one was
    // typed. The times are chosen in the device's zone, so they are converted before the fields
    // other than date, hour and minute are dropped.
    const { phone, voiceOrVideo, gender, ...fields } = this.fields();
    return {
      ...fields,
      gender: gender ?? undefined,
      voiceOrVideo: voiceOrVideo!,
      phone: voiceOrVideo === 'voice' ? phone : undefined,
      consultationDates: (fields.consultationDates as ConsultationDate[])
        .map(toHomeZone)
        .map(({ date, hour, minute }) => ({ date, hour, minute })),
      isVirtualPractice: this.target.isPractice,
      // The time zone of the times in `consultationDates`.
      timezone: HOME_ZONE,
    };
  });

  private readonly draftKey = `${this.target.doctorId}-v`;
  /**
   * Must stay below `value` and `draftKey`: fields are initialized in order, and both are read
   * while this object is built.
   */
  readonly order = new OpenOrder({
    pricing: this.target.pricing,
    lines: () => consultationLines(this.value(), this.target.pricing()),
    form: this.value,
    draftKey: this.draftKey,
  });

  private readonly draft = computed(() => ({
    ...this.fields(),
    isVirtualPractice: this.target.isPractice,
    // `untracked`, so that an unchanged form isn't saved.
    startedAt: untracked(this.order.sender.startedAt),
  }));

  constructor() {
    // Restoring comes first, so that the empty new form isn't what gets kept as the draft.
    this.restoreDraft();
    keepDraft(
      () => this.draftKey,
      () => (this.order.isBusy() ? undefined : this.draft()),
    );
    // If both kinds are offered, video is preselected; if voice alone is offered, voice is. A kind
    // restored from the draft is left as it is.
    const { video, voice } = this.target.offers();
    if (!this.kind()) this.setConsultationType(video ? 'video' : voice ? 'voice' : null);
    // Deselect the chosen kind of call (phone or video) if the doctor no longer offers this kind.
    effect(() => {
      if (this.kind() && !this.offer()) untracked(() => this.setConsultationType(null));
    });
  }

  isReady(): boolean {
    // The validity of a time depends on the clock, so a form that was valid when filled in can be
    // invalid now.
    revalidateTimes(this.videoConsultationForm.controls.consultationDates);
    return this.videoConsultationForm.valid;
  }

  setConsultationType(kind: ConsultationKind | null): void {
    const { voiceOrVideo, phone } = this.videoConsultationForm.controls;
    voiceOrVideo.setValue(kind);
    // Angular leaves disabled controls out of a form's validity, so the required phone number
    // doesn't block a video request.
    if (kind === 'voice') phone.enable();
    else phone.disable();
  }

  private newForm() {
    const patient = this.target.patient();
    const { required, minLength, maxLength } = Validators;
    const asker = askerFields(patient?.firstName, patient?.lastName);
    const form = new FormGroup({
      ...asker,
      // Contact details are allowed in the nickname and the city.
      nickname: textControl([required, minLength(3), maxLength(50)], asker.nickname.value),
      city: textControl([required]),
      emotionalState: new FormControl<number | null>(null),
      voiceOrVideo: new FormControl<ConsultationKind | null>(null, required),
      phone: textControl([required, phoneNumber], normalizePhone(patient?.phone ?? '')),
      consultationDates: new FormArray<TimeRow>([], required),
    });
    form.controls.phone.disable();
    return form;
  }

  private restoreDraft(): void {
    const draft = this.drafts.read<ReturnType<typeof this.fields> & { isVirtualPractice: boolean }>(
      this.draftKey,
    );
    if (!draft) return;
    const { isVirtualPractice, voiceOrVideo, consultationDates = [], ...fields } = draft;
    // The key is the same for a doctor's practice and the doctor's ordinary page, so the flag
    // tells their drafts apart. A draft from the other one is removed.
    if (isVirtualPractice !== this.target.isPractice) return this.drafts.remove(this.draftKey);
    // `patchValue` ignores keys without a control, such as `startedAt`. It can't add rows to an
    // empty `FormArray` either, so the times are pushed one by one below.
    this.videoConsultationForm.patchValue(fields);
    if (voiceOrVideo && this.target.offers()[voiceOrVideo]) this.setConsultationType(voiceOrVideo);
    const times = this.videoConsultationForm.controls.consultationDates;
    restoredTimes(consultationDates as Partial<ConsultationDate>[]).forEach((time) => times.push(time));
  }
}
