/*
 * Tests when a doctor may withdraw fees and when an invoice is needed. The current time is passed
 * in as `now`, so no result depends on the clock. Profiles come from one helper and differ in
 * their transfers and, for invoices, in the active contract.
 */
import { expect, test } from 'vitest';
import type { DoctorProfile, FeeTransfer } from '../records/doctor-profile';
import { ContractType } from '../tables/contracts';
import { MINUTE } from '../tables/durations';
import { invoiceIsRequired, withdrawalObstacle } from './withdrawals';

/**
 * Transfers must be given oldest first, because the rules take the last one as the latest.
 */
const doctor = (...feeTransfers: FeeTransfer[]): DoctorProfile => ({
  firstName: 'Ana',
  lastName: 'Pop',
  feeTransfers,
});

test("a doctor's first withdrawal of fees must be at least 100 lei, and each later withdrawal at least 200 lei", () => {
  const now = new Date(2024, 5, 1);
  expect(withdrawalObstacle(doctor(), 99, now)).toBe('too little');
  expect(withdrawalObstacle(doctor(), 100, now)).toBeUndefined();
  const pending = { date: new Date(2024, 0, 1) };
  // A transfer without an amount already counts as a first withdrawal, so the minimum is now 200
  // lei.
  expect(withdrawalObstacle(doctor(pending), 199, now)).toBe('too little');
  expect(withdrawalObstacle(doctor(pending), 200, now)).toBeUndefined();
  // 500 lei would be enough, but only 12 days have passed, and the waiting time is checked before
  // the amount.
  expect(withdrawalObstacle(doctor(pending, { date: new Date(2024, 4, 20) }), 500, now)).toBe('too soon');
});

// Explicit offsets make each row the same instant in whichever time zone the tests run.
test.each([
  ['31 Jan 2023', '28 Feb', new Date('2023-01-31T10:00+02:00'), new Date('2023-02-28T10:00+02:00')],
  ['31 Jan 2024', '29 Feb', new Date('2024-01-31T10:00+02:00'), new Date('2024-02-29T10:00+02:00')],
  ['15 Dec 2024', '15 Jan', new Date('2024-12-15T09:00+02:00'), new Date('2025-01-15T09:00+02:00')],
  // Half past midnight in Romania is still the previous day in UTC.
  ['31 Jan 2027', '28 Feb', new Date('2027-01-31T00:30+02:00'), new Date('2027-02-28T00:30+02:00')],
  ['1 Mar 2027', '1 Apr', new Date('2027-03-01T00:30+02:00'), new Date('2027-04-01T00:30+03:00')],
])('a doctor must wait a month between withdrawals, for example from %s to %s', (_from, _to, date, next) => {
  expect(withdrawalObstacle(doctor({ date }), 200, new Date(next.getTime() - MINUTE))).toBe('too soon');
  // The wait ends exactly at `next`, not a moment after it.
  expect(withdrawalObstacle(doctor({ date }), 200, next)).toBeUndefined();
});

test('doctors who withdraw fees as a company must send an invoice', () => {
  const under = (contractType?: ContractType) =>
    invoiceIsRequired({
      ...doctor(),
      activeContractDocument: 'contract',
      documents: { contract: { contractType } },
    });
  // A contract without a type still requires an invoice.
  expect([ContractType.PERSOANA_FIZICA, ContractType.SRL, undefined].map(under)).toEqual([false, true, true]);
  // Without documents there is no active contract, and so no invoice.
  expect(invoiceIsRequired(doctor())).toBe(false);
});
