import type { ProfileMethods } from '../../model/contract/profile';
import { PlatformError } from '../../model/ddp/messages';
import { isPhone } from '../../model/rules/normalize-phone';
import { notificationConsentsOf } from '../../model/rules/notification-consents';
import { DiscountType } from '../../model/tables/codes';
import { settings } from '../../model/tables/limits';
import { settingsNamed } from '../data/settings';
import { Handlers, notAllowed, requireOwnOrAdmin } from '../ddp/handlers';
import { changeDoctorProfile } from '../doctors/doctor-profile';
import { referralsOf } from './referrals';

function checkedPhone(phone: unknown): string {
  if (typeof phone === 'string' && (!phone || isPhone(phone))) return phone;
  throw new PlatformError(400, 'Formatul numărului de telefon nu este valid');
}

export const profileMethods = {
  updateDoctorProfileStatus(call, status, doctorId) {
    if (!['green', 'red'].includes(status)) throw new PlatformError(400, 'Unknown status');
    changeDoctorProfile(call, doctorId, { status });
  },
  getDoctorReferralsCount: (call, doctorId) => referralsOf(call, doctorId, DiscountType.DOCTOR).length,
  getAmbassadorReferralsCount: (call, userId) => referralsOf(call, userId, DiscountType.AMBASSADOR).length,
  doctorCanReceiveDynamicQuestions(call, doctorId, category) {
    requireOwnOrAdmin(call, doctorId);
    const isOffered = settingsNamed(call, settings.DYNAMIC_QUESTIONS_CATEGORIES)?.categories?.[category];
    const { groups } = settingsNamed(call, settings.DYNAMIC_DOCTORS_GROUPS)?.categories?.[category] ?? {};
    return !!isOffered && !!groups?.some((doctorIds) => doctorIds.includes(doctorId));
  },
  updateDoctorPhoneNumber: (call, phone, doctorId) =>
    changeDoctorProfile(call, doctorId, { phone: checkedPhone(phone) }),
  updatePatientPhoneNumber(call, phone, userId, isForQuestion) {
    const user = requireOwnOrAdmin(call, userId);
    const { patientProfile } = user;
    if (!patientProfile) throw notAllowed();
    call.users.update(userId, {
      patientProfile: { ...patientProfile, phone: checkedPhone(phone) },
      // Patients who leave their number with a question agree to be notified by SMS.
      ...(isForQuestion && {
        marketingCommunicationOptions: [
          ...new Set([...notificationConsentsOf(user), 'account-sms' as const]),
        ],
      }),
    });
  },
} satisfies Handlers<ProfileMethods>;
