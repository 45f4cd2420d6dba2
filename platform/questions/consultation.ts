/*
 * Turns a patient's request for a phone or video consultation into a stored question. The form,
 * the times and the doctor's offer are checked first, then the price decides which further checks
 * apply. The insertion comes last, so a request refused on the way leaves no question behind.
 */
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { newId } from '../../model/rules/new-id';
import { consultationLines, remoteOffers } from '../../model/rules/price-lines';
import { computeDoctorShare } from '../../model/rules/vat';
import type { Backend } from '../backend';
import { refused } from '../ddp/shapes';
import { paidByPlatform, priceFor } from './discounts';
import { requirePayments } from './payment';
import { timesAhead } from './proposed-times';
import { consultationForm } from './question-form';
import {
  advertisedResponseTime,
  practiceOf,
  QuestionRequest,
  requestedBy,
  requireAvailableDoctor,
} from './request';

const names = { voice: 'Cerere consultație telefonică', video: 'Cerere consultație video' };

export function requestConsultation(backend: Backend, owner: User, request: QuestionRequest): Question {
  const form = consultationForm(request.form);
  const { voiceOrVideo, phone } = form;
  const consultationDates = timesAhead(backend, form.consultationDates);
  const requested = requestedBy(backend, owner, request, form);
  const { doctorId } = request;
  const doctor = backend.users.get(doctorId)?.doctorProfile;
  const practice = practiceOf(doctor, form.isVirtualPractice);
  const offer = practice && remoteOffers(doctor)[voiceOrVideo];
  // An offer is required only if the consultation belongs to the doctor's practice. Without a
  // practice, the price lines are made without one.
  const isOffered = !practice || !!offer;
  if (!isOffered || !consultationDates.length || (voiceOrVideo === 'voice' && !phone)) throw refused();

  const lines = consultationLines({ voiceOrVideo, isVirtualPractice: !!practice }, { doctorId, doctor });
  const payer = { userId: owner._id, doctorId, isFollowUp: false, practiceDoctor: practice && doctor };
  const charge = priceFor(backend, lines, payer, form);
  // The price goes into the question's type, and the rest of the charge onto the question itself.
  // The doctor's share includes what the platform pays: with a price of 80 and 20 paid by the
  // platform, it is computed from 100.
  const { price, ...reduction } = charge;
  requireAvailableDoctor(backend, doctorId, { isVirtualPractice: !!practice, isFree: !price });
  // A consultation that costs nothing can be requested even while payments are unavailable.
  if (price) requirePayments(backend);
  // The id is made beforehand because the question is its own base and has to name itself in
  // baseId.
  const _id = newId();
  return backend.questions.insert({
    ...requested,
    ...reduction,
    _id,
    baseId: _id,
    index: 0,
    type: {
      name: names[voiceOrVideo],
      price,
      doctorFee: computeDoctorShare(price + paidByPlatform(charge)),
      isForVirtualPractice: !!practice || undefined,
    },
    advertisedResponseTime: advertisedResponseTime(backend, doctorId),
    remoteConsultation: { voiceOrVideo, phone, consultationDates, maxDuration: offer?.duration ?? undefined },
  });
}
