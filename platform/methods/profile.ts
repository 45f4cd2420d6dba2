import type { ProfileMethods } from '../../model/contract/profile';
import { PlatformError } from '../../model/ddp/messages';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import { DiscountType } from '../../model/tables/codes';
import { PhoneRegex, settings } from '../../model/tables/limits';
import { settingsNamed } from '../data/settings';
import { Call, Handlers, notAllowed, requireOwnOrAdmin, requireUser } from '../ddp/handlers';

function requireDoctorProfile(call: Call, doctorId: string): DoctorProfile {
  const { doctorProfile } = requireOwnOrAdmin(call, doctorId);
  if (!doctorProfile) throw notAllowed();
  return doctorProfile;
}

function checkedPhone(phone: unknown): string {
  if (typeof phone === 'string' && (!phone || new RegExp(PhoneRegex).test(phone))) return phone;
  throw new PlatformError(400, 'Formatul numărului de telefon nu este valid');
}

/** A request for a clarification earns nothing yet. */
const isAnsweredSince = ({ answers }: Question, doctorId: string, start: Date) =>
  !!answers?.some(
    (answer) =>
      answer.doctorId === doctorId &&
      !answer.freeClarificationRequired &&
      answer.createdAt &&
      answer.createdAt > start,
  );

const sum = (amounts: (number | undefined)[]) =>
  amounts.reduce<number>((total, amount = 0) => total + amount, 0);

const codeUses = ({ codes }: Call, ownerId: string, type: DiscountType) =>
  sum(
    codes
      .find((code) => code.ownerId === ownerId && code.discountType === type)
      .map(({ usages }) => usages?.length),
  );

export const profileMethods: Handlers<ProfileMethods> = {
  updateDoctorProfileStatus(call, status, doctorId) {
    const doctorProfile = requireDoctorProfile(call, doctorId);
    if (!['green', 'red'].includes(status)) throw new PlatformError(400, 'Unknown status');
    call.users.update(doctorId, { doctorProfile: { ...doctorProfile, status } });
  },
  getDoctorNotTransferredFees(call, doctorId = requireUser(call)._id) {
    const lastTransfer = requireDoctorProfile(call, doctorId).feeTransfers?.at(-1)?.date ?? new Date(0);
    const questions = call.questions.find((question) => isAnsweredSince(question, doctorId, lastTransfer));
    return sum(questions.map(({ type }) => type?.doctorFee));
  },
  getDoctorReferralsCount(call, doctorId) {
    requireOwnOrAdmin(call, doctorId);
    return codeUses(call, doctorId, DiscountType.DOCTOR);
  },
  getAmbassadorReferralsCount(call, userId) {
    requireOwnOrAdmin(call, userId);
    return codeUses(call, userId, DiscountType.AMBASSADOR);
  },
  doctorCanReceiveDynamicQuestions(call, doctorId, category) {
    requireOwnOrAdmin(call, doctorId);
    const isOffered = settingsNamed(call, settings.DYNAMIC_QUESTIONS_CATEGORIES)?.categories?.[category];
    const { groups } = settingsNamed(call, settings.DYNAMIC_DOCTORS_GROUPS)?.categories?.[category] ?? {};
    return !!isOffered && !!groups?.some((doctorIds) => doctorIds.includes(doctorId));
  },
  updateDoctorPhoneNumber(call, phone, doctorId) {
    const doctorProfile = requireDoctorProfile(call, doctorId);
    call.users.update(doctorId, { doctorProfile: { ...doctorProfile, phone: checkedPhone(phone) } });
  },
  updatePatientPhoneNumber(call, phone, userId) {
    const { patientProfile } = requireOwnOrAdmin(call, userId);
    if (!patientProfile) throw notAllowed();
    call.users.update(userId, { patientProfile: { ...patientProfile, phone: checkedPhone(phone) } });
  },
};
