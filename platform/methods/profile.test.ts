import { expect, test } from 'vitest';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { signedIn, startPlatform } from '../ddp/test-client';

const platform = await startPlatform();

const doctor = (profile: Partial<DoctorProfile> = {}) =>
  signedIn(platform, { roles: ['doctor'], doctorProfile: { firstName: 'Ana', lastName: 'Pop', ...profile } });
const patient = () =>
  signedIn(platform, { roles: ['patient'], patientProfile: { firstName: 'Ion', lastName: 'Rusu' } });

test('users can change only their own record, and administrators any record', async () => {
  const ana = await doctor({ status: 'green' });
  const ion = await patient();
  const admin = await signedIn(platform, { roles: ['admin'] });

  await ana.client.call('updateDoctorProfileStatus', 'red', ana._id);
  expect(ana.record().doctorProfile?.status).toBe('red');
  for (const call of [
    () => ion.client.call('updateDoctorProfileStatus', 'green', ana._id),
    () => ion.client.call('updateDoctorPhoneNumber', '0722123456', ana._id),
    () => ion.client.call('getDoctorNotTransferredFees', ana._id),
    () => ana.client.call('updatePatientPhoneNumber', '0722123456', ion._id),
    () => ana.client.call('getAmbassadorReferralsCount', ion._id),
    () => ana.client.call('updateDoctorProfileStatus', 'blue' as 'red', ana._id),
    () => ion.client.call('updatePatientPhoneNumber', '12', ion._id),
  ]) {
    await expect(call()).rejects.toThrow();
  }
  expect(ana.record().doctorProfile).toEqual({ firstName: 'Ana', lastName: 'Pop', status: 'red' });
  expect(ion.record().patientProfile?.phone).toBeUndefined();

  await admin.client.call('updateDoctorPhoneNumber', '0722123456', ana._id);
  expect(ana.record().doctorProfile?.phone).toBe('0722123456');
});

test('patients who leave their phone number with a question still get e-mails', async () => {
  const { _id, client, record } = await patient();
  await client.call('updatePatientPhoneNumber', '0722123456', _id, true);
  expect(record().marketingCommunicationOptions).toEqual(['account', 'account-sms']);
});

test('a doctor can withdraw the fees for all answers since the last withdrawal', async () => {
  const withdrawn = (date: string) => ({ date: new Date(date), amount: 100 });
  const { _id, client } = await doctor({ feeTransfers: [withdrawn('2025-12-01'), withdrawn('2026-03-01')] });
  const answered = (doctorFee: number, createdAt: string, freeClarificationRequired = false) =>
    platform.data.questions.insert({
      type: { doctorFee },
      answers: [{ doctorId: _id, createdAt: new Date(createdAt), freeClarificationRequired }],
    });
  // These fees add up to whole lei, although their floating-point sum is slightly lower.
  [1.05, 32.55, 29.4].forEach((fee) => answered(fee, '2026-02-28'));
  answered(30.5, '2026-03-02');
  answered(5, '2026-03-03');
  answered(40, '2026-03-03', true);
  const owed = () => client.call('getDoctorNotTransferredFees');
  expect(await owed()).toBe(35.5);

  // A refund after the last withdrawal reduces the next withdrawal.
  const refund = { errorCode: MobilpayErrorCode.PAYMENT_REFUNDED, updatedAt: new Date('2026-03-04') };
  platform.data.questions.update(answered(8.5, '2026-02-27')._id, { transactions: [refund] });
  expect(await owed()).toBe(27.5);
  const feeTransfers = [withdrawn('2026-02-01'), withdrawn('2026-03-01')];
  platform.data.users.update(_id, { doctorProfile: { feeTransfers } as DoctorProfile });
  expect(await owed()).toBe(22.5);
});
