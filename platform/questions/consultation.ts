import type { RemoteConsultationOption } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { newId } from '../../model/rules/new-id';
import { tariffOf } from '../../model/rules/question-price';
import { computeDoctorShare } from '../../model/rules/vat';
import { DefaultPriceSettings } from '../../model/tables/prices';
import type { Backend } from '../backend';
import { refused } from '../ddp/shapes';
import { lowered } from './discounts';
import { requirePayments } from './payment';
import { timesAhead } from './proposed-times';
import { consultationForm } from './question-form';
import { askedDoctor, practiceOf, QuestionRequest, requestedBy } from './request';

const { videoConsultationBasePrice: defaultPrice } = DefaultPriceSettings;

const kinds = {
  voice: { name: 'Cerere consultație telefonică', option: 'phoneCall' },
  video: { name: 'Cerere consultație video', option: 'videoCall' },
} as const;

/** Stores a patient's request for a phone or video consultation, which is then to be paid. */
export function requestConsultation(backend: Backend, owner: User, request: QuestionRequest): Question {
  const form = consultationForm(request.form);
  const { voiceOrVideo, phone, timezone } = form;
  const consultationDates = timesAhead(
    backend,
    form.consultationDates.map((time) => ({ ...time, timezone, isFromPatient: true })),
  );
  const requested = requestedBy(backend, owner, request, form);
  const { doctorId } = request;
  const doctor = askedDoctor(backend, doctorId);
  const practice = practiceOf(doctor, undefined, form.isVirtualPractice);
  const { name, option } = kinds[voiceOrVideo];
  const offer: RemoteConsultationOption | undefined = practice
    ? practice.remoteConsultation?.[option]
    : { enabled: true, price: tariffOf({ doctorId, doctor }).videoConsultationBasePrice ?? defaultPrice };
  const isPossible = offer?.enabled && consultationDates.length && (voiceOrVideo === 'video' || phone);
  if (!isPossible) throw refused();

  const { price, ...reduction } = lowered(backend, offer.price ?? 0, owner, {
    ...form,
    doctorId,
    isFollowUp: false,
    practice,
  });
  if (price) requirePayments(backend);
  const _id = newId();
  return backend.questions.insert({
    ...requested,
    ...reduction,
    _id,
    baseId: _id,
    index: 0,
    type: {
      name,
      price,
      doctorFee: computeDoctorShare(price + (reduction.credits ?? 0)),
      isForVirtualPractice: !!practice || undefined,
    },
    remoteConsultation: {
      ...{ voiceOrVideo, phone, consultationDates, maxDuration: offer.duration },
    },
  });
}
