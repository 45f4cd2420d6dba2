/*
 * Works out from the route parameters which doctor a consultation is requested from, and gathers
 * the records that the price rules need. The ids are read once and stay fixed for the life of the
 * instance, while the doctor, patient and parent question are signals, so prices and offers follow
 * changes in those records.
 */
import { computed, inject, Injectable } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { currentTime } from '@app/data/clock';
import { Questions, Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { RouterParamSeervice } from '@app/services/router-param.service';
import type { ConsultationRequestForm } from '@model/records/question-form';
import { PricingContext, remoteOffers } from '@model/rules/price-lines';

export type ConsultationKind = ConsultationRequestForm['voiceOrVideo'];

@Injectable()
export class ConsultationTarget {
  private readonly accounts = inject(Accounts);
  private readonly params = inject(RouterParamSeervice).paramsSnapshot();

  private readonly practiceDoctorId: string | undefined = this.params['myDoctor'];
  readonly isPractice = !!this.practiceDoctorId;
  /**
   * The doctor in `myDoctor` takes precedence over the one in `doctorId`; without either, the id
   * is an empty string.
   */
  readonly doctorId: string = this.practiceDoctorId ?? this.params['doctorId'] ?? '';
  /** The id of the question from whose page the dialog was opened. */
  private readonly parentId: string | undefined = this.params['questionId'];
  private readonly parent = computed(() => Questions.get(this.parentId));

  private readonly doctorRecord = subscribeTo('doctorProfiles', () => [[this.doctorId]]);
  readonly doctor = computed(() => Users.get(this.doctorId)?.doctorProfile);
  readonly patient = computed(() => this.accounts.user()?.patientProfile);
  readonly pricing = computed((): PricingContext => ({
    doctorId: this.doctorId,
    doctor: this.doctor(),
    patient: this.patient(),
    parent: this.parent(),
    now: currentTime(),
  }));
  /**
   * Needs the patient's profile as well as the doctor's subscription, because `doctor` may be
   * undefined until the latter is ready.
   */
  readonly isKnown = computed(() => !!this.patient() && this.doctorRecord.ready());

  readonly offers = computed(() => remoteOffers(this.doctor()));
}
