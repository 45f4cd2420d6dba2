/*
 * Runs the feedback methods on a started platform, through signed-in clients for a doctor, a
 * patient and an administrator. Each test builds its own conversation, changes it by method calls,
 * and then reads the outcome from the stored question, the doctor's profile record or the records
 * that the doctor's client received. The tests share one platform, so they depend on having
 * separate users and questions. Records in the doctor's client arrive through a subscription, so
 * the tests poll for values that should appear there, while stored data is read straight after the
 * call.
 */
import { expect, test } from 'vitest';
import type { AnswerFeedback, Question } from '../../model/records/question';
import { signedIn, startPlatform } from '../ddp/test-client';

const platform = await startPlatform();

async function conversation() {
  const doctor = await signedIn(platform, {
    roles: ['doctor'],
    doctorProfile: { firstName: 'Ana', lastName: 'Pop' },
  });
  const patient = await signedIn(platform, {
    roles: ['patient'],
    patientProfile: { firstName: 'Ion', lastName: 'Rusu' },
  });
  const admin = await signedIn(platform, { roles: ['admin'] });
  const { _id } = platform.data.questions.insert({
    title: 'Tuse',
    owner: patient._id,
    answers: [{ doctorId: doctor._id, answer: 'Ceai.' }],
  });
  // Without this subscription seenByDoctor would stay undefined, because it looks only at records
  // sent to the doctor's client.
  await doctor.client.subscribe('question', _id);
  const seenByDoctor = (): AnswerFeedback | undefined =>
    (doctor.client.records('questions').get(_id) as Question | undefined)?.answers?.[0]?.feedback;
  // Reads the profile again at each call, so one function serves for the checks before and after a
  // change.
  const testimonials = () => doctor.record().doctorProfile?.feedbacks ?? [];
  return { _id, doctor, patient, admin, seenByDoctor, testimonials };
}

test("a doctor sees a patient's feedback after its approval, and can show it on the public profile", async () => {
  const { _id, doctor, patient, admin, seenByDoctor, testimonials } = await conversation();
  // This call has to come before the rating below: it expects the 400 that feedbackOn gives while
  // the answer has no feedback.
  const nothing = admin.client.call('toggleThumbApproval', _id, doctor._id, true, 0);
  await expect(nothing).rejects.toMatchObject({ error: 400 });
  await patient.client.call('userFeedbackThumbs', true, 0, _id, false);
  await patient.client.call('userFeedbackText', 'Mulțumesc!', 'Ion', 0, _id);
  // The feedback now has a rating and a text but no approval, so its doctor can't make it public
  // yet.
  await expect(
    doctor.client.call('displayFeedbackInDoctorProfile', _id, doctor._id, true, 0),
  ).rejects.toThrow();
  await expect(doctor.client.call('approveFeedback', _id, true, doctor._id, '', 0)).rejects.toThrow();
  // The text is already stored on the question at this point, but it must not reach the doctor
  // before the approval.
  expect(seenByDoctor()?.userFeedbackText).toBeUndefined();
  expect(testimonials()).toEqual([]);

  const approve = () => admin.client.call('approveFeedback', _id, true, doctor._id, 'Tuse', 0);
  // The array awaits the calls one after the other. The second finds the feedback already
  // approved, so it returns false and doesn't notify again.
  expect([await approve(), await approve()]).toEqual([true, false]);
  // Approved feedback can't be ignored, and the caller gets a conflict instead of a silent change.
  await expect(admin.client.call('ignoreFeedback', _id, 0)).rejects.toMatchObject({ error: 409 });
  await expect.poll(() => seenByDoctor()?.userFeedbackText).toBe('Mulțumesc!');
  expect(testimonials()).toMatchObject([{ questionId: _id, answerIndex: 0, nickname: 'Ion' }]);
  const onProfile = async () =>
    (await patient.client.call('getDoctorFeedbacks', doctor._id, 0, 10)).feedbacks;
  // Approval puts the feedback among the doctor's testimonials, but the public list stays empty
  // until the doctor chooses to show it.
  expect(await onProfile()).toEqual([]);
  await doctor.client.call('displayFeedbackInDoctorProfile', _id, doctor._id, true, 0);
  expect(await onProfile()).toMatchObject([{ userFeedbackText: 'Mulțumesc!' }]);
  await admin.client.call('updateFeedback', _id, 'Mulțumesc mult!', 'Ion', 0);
  // The correction is stored next to the patient's words, so both texts are expected here.
  expect(await onProfile()).toMatchObject([
    { userFeedbackText: 'Mulțumesc!', enchantedFeedbackText: 'Mulțumesc mult!' },
  ]);

  const name = await doctor.client.call('generateFeedbackImage', _id);
  const address = `${platform.rootUrl}testimonial/${_id}/${name}`;
  expect((await fetch(address)).headers.get('content-type')).toBe('image/png');
  expect(testimonials()[0]!.feedbackImage).toBe(name);
  // Deleting must remove both the stored file and its name in the profile, hence the two checks
  // that follow.
  await doctor.client.call('deleteFeedbackImage', _id);
  expect((await fetch(address)).status).toBe(404);
  expect(testimonials()[0]!.feedbackImage).toBeUndefined();
});

test("a doctor can create an image from a patient's feedback on the doctor's own answer, but not on a colleague's answer", async () => {
  const { _id, doctor } = await conversation();
  const feedback: AnswerFeedback = { approved: true, thumbsUpOrDown: 'up', userFeedbackText: 'Mulțumesc!' };
  // Writes the answers directly to the store, with the colleague's answer first. The doctor's
  // answer is then at index 1, so a method that took the first answer would fail this test.
  platform.data.questions.update(_id, {
    answers: [
      { doctorId: 'colleague', feedback },
      { doctorId: doctor._id, feedback },
    ],
  });
  const feedbackImage = await doctor.client.call('generateFeedbackImage', _id);
  expect(platform.data.questions.get(_id)!.answers).toMatchObject([
    { feedback },
    { feedback: { feedbackImage } },
  ]);
  // toMatchObject ignores additional properties, so the colleague's feedback needs this separate
  // check.
  expect(platform.data.questions.get(_id)!.answers![0]!.feedback).not.toHaveProperty('feedbackImage');
});

test("only the patient can rate an answer, and negative feedback doesn't become a testimonial", async () => {
  const { _id, doctor, patient, admin, seenByDoctor, testimonials } = await conversation();
  await expect(doctor.client.call('userFeedbackThumbs', true, 0, _id, false)).rejects.toThrow();
  // A text is refused until the answer has a rating.
  await expect(patient.client.call('userFeedbackText', 'Fără notă', '', 0, _id)).rejects.toThrow();
  await patient.client.call('userFeedbackThumbs', false, 0, _id, false);
  await patient.client.call('userFeedbackText', 'Prea scurt', '', 0, _id);
  // This approves only the rating. The text needs its own approval, which comes further down.
  await admin.client.call('toggleThumbApproval', _id, doctor._id, true, 0);
  await expect.poll(seenByDoctor).toMatchObject({ thumbsUpOrDown: 'down' });
  const opinions = () => doctor.record().doctorProfile!.activity;
  expect(opinions()).toMatchObject({ thumbsUps: 0, thumbsDowns: 1 });
  // Withdrawing the approval must take the rating out of the doctor's counts again, from 1 back to
  // 0.
  await admin.client.call('toggleThumbApproval', _id, doctor._id, false, 0);
  expect(opinions()).toMatchObject({ thumbsUps: 0, thumbsDowns: 0 });
  expect(seenByDoctor()?.userFeedbackText).toBeUndefined();
  await admin.client.call('approveFeedback', _id, true, doctor._id, 'Tuse', 0);
  await expect.poll(() => seenByDoctor()?.userFeedbackText).toBe('Prea scurt');
  // The doctor can read the approved text, but a 'down' rating keeps it out of the testimonials.
  expect(testimonials()).toEqual([]);
});

test("an administrator's corrections don't overwrite the patient's original feedback text", async () => {
  const { _id, patient, admin } = await conversation();
  const waiting = async () =>
    (await admin.client.call('getPositiveFeedbacks')).map((question) => question._id);
  await patient.client.call('userFeedbackThumbs', true, 0, _id, false);
  // A rating without a text gives the administrator nothing to decide, so the question isn't
  // listed.
  expect(await waiting()).not.toContain(_id);
  // A feedback text that arrives after the administrator's decision needs a new decision.
  await admin.client.call('ignoreFeedback', _id, 0);
  await patient.client.call('userFeedbackText', 'Multumesc!', 'Ion', 0, _id);
  expect(await waiting()).toContain(_id);

  // Only the nickname is replaced by this call. The corrected text goes to a field of its own.
  await admin.client.call('updateFeedback', _id, 'Mulțumesc!', 'Ioan', 0);
  await admin.client.call('ignoreFeedback', _id, 0);
  expect(await waiting()).not.toContain(_id);
  expect(platform.data.questions.get(_id)!.answers![0]!.feedback).toMatchObject({
    userFeedbackText: 'Multumesc!',
    enchantedFeedbackText: 'Mulțumesc!',
    nickname: 'Ioan',
  });
  await expect(patient.client.call('getPositiveFeedbacks')).rejects.toThrow();
  await expect(patient.client.call('updateFeedback', _id, '', '', 0)).rejects.toThrow();
});
