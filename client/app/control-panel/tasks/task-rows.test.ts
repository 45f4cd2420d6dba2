import { expect, test } from 'vitest';
import type { DoctorDocument, DoctorProfile } from '@model/records/doctor-profile';
import { documentsTask, transferTask } from './task-rows';

const now = new Date('2026-03-10T12:00Z');
const doctor = (profile: Partial<DoctorProfile> = {}) => ({
  _id: 'D',
  doctorProfile: { prefix: 'Dr.', firstName: 'Ana', lastName: 'Pop', ...profile },
});
const contract = (contract: DoctorDocument) => ({
  activeContractDocument: 'contract' as const,
  documents: { contract },
});
const request = (amount: number) => ({
  feeTransfers: [
    { amount: 80, committed: true },
    { amount, date: new Date('2026-03-08T12:00Z') },
  ],
});

test.each<[string, Partial<DoctorProfile>, string]>([
  [
    'the net and gross amounts for a doctor who is paid as a private person',
    { ...request(1255), ...contract({ contractType: 'Persoană fizică' }) },
    '1,129 lei NET (1,255 lei BRUT) | Persoană fizică | Acum 2 zile',
  ],
  [
    "the company's name for a doctor who is paid through a company",
    { ...request(1255), ...contract({ contractType: 'SRL', legalEntityName: 'Pop SRL' }) },
    '1,255 lei | Pop SRL | Acum 2 zile',
  ],
  ["that a doctor's contract is missing", request(125), '125 lei | Necompletat | Acum 2 zile'],
  ['no amount for a doctor who has requested no money', {}, 'Necompletat'],
])("the list of doctors' fee withdrawals shows %s", (_, profile, labels) => {
  const task = transferTask(doctor(profile), now);
  expect(task.labels!.map(({ text }) => text).join(' | ')).toBe(labels);
  expect(task.query).toEqual({ role: 'doctor', activated: true, search: 'D' });
});

test('the link of a fee withdrawal finds a doctor whose profile was deactivated', () => {
  const { query } = transferTask(doctor({ ...request(125), verified: false }), now);
  expect(query).toEqual({ role: 'doctor', activated: false, search: 'D' });
});

test('administrators see which required documents a doctor has not uploaded', () => {
  const { title, labels, query } = documentsTask(doctor(), now);
  expect([title, query['activated']]).toEqual(['Ana Pop', undefined]);
  expect(labels!.map(({ tooltip }) => tooltip)).toEqual([
    ...Array<unknown>(3).fill(expect.stringContaining('documentul nu a fost urcat')),
    'Doctorul NU a fost contactat',
    'Documente contract NU sunt vizibie pentru doctor',
  ]);
});
