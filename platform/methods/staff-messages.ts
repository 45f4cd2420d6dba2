/*
 * Lets users contact the staff from within the app. Question refusals, problem reports and app
 * feedback end in `writeToStaff`, which queues an e-mail in the call's outbox, while app ratings
 * are only saved in the doctor's profile. The caller's right to write about a question is checked
 * before anything is changed or sent.
 */
import type { StaffMessageMethods } from '../../model/contract/staff-messages';
import { GENERAL_EMAIL, SUPPORT_EMAIL } from '../../model/deployment';
import { PlatformError } from '../../model/ddp/messages';
import { isDoctorOf } from '../../model/rules/question-doctors';
import {
  RequestContext,
  Handlers,
  notAllowed,
  requireOwnOrAdmin,
  requireRole,
  requireUser,
} from '../ddp/handlers';
import { changeDoctorProfile } from '../doctors/doctor-profile';
import { unassignDoctor } from '../questions/assignment';

const MAX_REPORT_LENGTH = 5000;

function writeToStaff(call: RequestContext, subject: string, text: string, questionId?: string): void {
  // Callers without a doctor profile, such as patients, write to the support address.
  const to = call.user?.doctorProfile ? GENERAL_EMAIL : SUPPORT_EMAIL;
  const link = questionId && `${call.rootUrl}conversations/${questionId}`;
  call.outbox.sendMail({ to, subject, text: `${text}\n\n(${call.userId})`, link });
}

export const staffMessageMethods = {
  rejectQuestion(call, questionId, reason) {
    const { _id } = requireRole(call, 'doctor');
    const { assignedDoctors } = call.questions.get(questionId) ?? {};
    // An unknown question has no `assignedDoctors`, so it's refused just like a question assigned
    // to somebody else.
    if (!assignedDoctors?.some(({ doctorId }) => doctorId === _id) || !reason) throw notAllowed();
    unassignDoctor(call, questionId, _id, false);
    writeToStaff(call, 'Întrebare refuzată', String(reason), questionId);
  },
  reportProblem(call, questionId, description) {
    const { _id } = requireUser(call);
    const question = call.questions.get(questionId);
    if (!question || (question.owner !== _id && !isDoctorOf(question, _id))) throw notAllowed();
    // The limit is inclusive: 5000 characters pass and 5001 don't.
    if (!description || String(description).length > MAX_REPORT_LENGTH) {
      throw new PlatformError(400, 'Mesajul este prea lung');
    }
    writeToStaff(call, 'Problemă raportată', String(description), questionId);
  },
  doctorAppReview(call, doctorId, isLiked) {
    changeDoctorProfile(call, doctorId, { appRatingReview: { rated: !!isLiked, lastPrompt: call.now() } });
  },
  doctorAppFeedback(call, doctorId, text) {
    requireOwnOrAdmin(call, doctorId);
    writeToStaff(call, 'Părere despre aplicația de telefon', String(text ?? ''));
  },
} satisfies Handlers<StaffMessageMethods>;
