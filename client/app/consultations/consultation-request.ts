import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { FormArray, FormControl, FormGroup, Validators } from '@angular/forms';
import { textControl } from '@app/kit/form/form-rules';
import { valueOf } from '@app/kit/form/form-value';
import { Checkout } from '@app/payment/checkout';
import { askerFields } from '@app/question-wizard/patient-fields';
import { Drafts, keepDraft } from '@app/services/drafts';
import type { ConsultationRequestForm } from '@model/records/question-form';
import type { ConsultationDate } from '@model/records/video-meeting';
import { tidyPhone } from '@model/rules/tidy-phone';
import { PhoneRegex } from '@model/tables/limits';
import { ConsultationKind, ConsultationTarget } from './consultation-target';
import { restoredTimes, TimeRow } from './proposed-times';

/** What the patient has filled in so far, what it costs, and its draft. */
@Injectable()
export class ConsultationRequest {
  private readonly drafts = inject(Drafts);
  private readonly target = inject(ConsultationTarget);

  readonly videoConsultationForm = this.newForm();
  private readonly fields = valueOf(this.videoConsultationForm);
  readonly kind = computed(() => this.fields().voiceOrVideo);
  /** What the doctor offers of this kind. */
  readonly offer = computed(() => this.target.offers()[this.kind() ?? 'video']);
  readonly isComplete = computed(() => {
    this.fields();
    return this.videoConsultationForm.valid;
  });

  readonly checkout = new Checkout({
    price: () => this.target.priceOf(this.kind()),
    doctorId: () => this.target.doctorId,
    practiceCodes: () =>
      this.target.isPractice ? (this.target.doctor()?.virtualPractice?.discountCodes ?? []) : undefined,
  });

  /** As it is sent. */
  readonly value = computed((): ConsultationRequestForm => {
    const { phone, voiceOrVideo, gender, ...fields } = this.fields();
    return {
      ...fields,
      ...this.checkout.formFields(),
      gender: gender ?? undefined,
      voiceOrVideo: voiceOrVideo!,
      phone: voiceOrVideo === 'voice' ? phone : undefined,
      consultationDates: fields.consultationDates as ConsultationDate[],
      isVirtualPractice: this.target.isPractice,
      timezone: Intl.DateTimeFormat().resolvedOptions().timeZone,
    };
  });

  /** While it is being sent the draft rests; once it is sent, there is none. */
  readonly isBeingSent = signal(false);
  readonly draftKey = `${this.target.doctorId}-v`;

  constructor() {
    this.restoreDraft();
    keepDraft(
      () => this.draftKey,
      () =>
        this.isBeingSent() ? undefined : { ...this.fields(), isVirtualPractice: this.target.isPractice },
    );
    const { video, voice } = this.target.offers();
    if (!this.kind()) this.setConsultationType(video ? 'video' : voice ? 'voice' : null);
    // The other kind has a price of its own: the patient chooses it, or doesn't.
    effect(() => {
      if (this.kind() && !this.offer()) untracked(() => this.setConsultationType(null));
    });
  }

  setConsultationType(kind: ConsultationKind | null): void {
    const { voiceOrVideo, phone } = this.videoConsultationForm.controls;
    voiceOrVideo.setValue(kind);
    if (kind === 'voice') phone.enable();
    else phone.disable();
  }

  private newForm() {
    const patient = this.target.patient();
    const { required, pattern } = Validators;
    const form = new FormGroup({
      ...askerFields(patient?.firstName, patient?.lastName),
      emotionalState: new FormControl<number | null>(null),
      voiceOrVideo: new FormControl<ConsultationKind | null>(null, required),
      phone: textControl([required, pattern(PhoneRegex)], tidyPhone(patient?.phone ?? '')),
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
    if (isVirtualPractice !== this.target.isPractice) return this.drafts.remove(this.draftKey);
    this.videoConsultationForm.patchValue(fields);
    if (voiceOrVideo && this.target.offers()[voiceOrVideo]) this.setConsultationType(voiceOrVideo);
    const times = this.videoConsultationForm.controls.consultationDates;
    restoredTimes(consultationDates as Partial<ConsultationDate>[]).forEach((time) => times.push(time));
  }
}
