/*
 * Checks how a doctor's chosen tests are matched with the catalogue: the order of the result, the
 * dropping of unknown ids, and which variant supplies the interpretations.
 */
import type { DoctorMedicalTest } from '@model/records/doctor-profile';
import type { InterpretationType, MedicalTest } from '@model/records/medical-test';
import { supportedTests } from './supported-tests';

const types = (...ids: string[]): InterpretationType[] => ids.map((_id) => ({ _id }));
const doctorWith = (...medicalTests: DoctorMedicalTest[]) => ({
  _id: 'ana',
  doctorProfile: { firstName: 'Ana', lastName: 'Pop', medicalTests },
});

describe('supportedTests', () => {
  it("lists the doctor's tests in the catalogue's order, each with the ways the doctor chose", () => {
    // The doctor has not chosen `heart`, so it must be missing from the result.
    const catalogue: MedicalTest[] = ['blood', 'heart', 'x-ray'].map((_id) => ({
      _id,
      name: { ro: _id, en: _id },
      interpretation: types('report', 'images'),
    }));
    // The tests and the ways for `x-ray` are given in reverse order, to show that the catalogue's
    // order wins. `gone` is not among the ways for `blood` and must disappear.
    const doctor = doctorWith(
      { medicalTestTypeId: 'x-ray', interpretationTypeIds: ['images', 'report'] },
      { medicalTestTypeId: 'blood', interpretationTypeIds: ['report', 'gone'] },
    );
    expect(supportedTests(doctor, catalogue)).toEqual([
      { name: { ro: 'blood', en: 'blood' }, interpretations: types('report') },
      { name: { ro: 'x-ray', en: 'x-ray' }, interpretations: types('report', 'images') },
    ]);
  });

  it('takes the ways from the last filled variant that names the doctor', () => {
    // Searching from the end, variant 4 is passed over because it names another doctor and variant
    // 3 because it is empty, so variant 2 supplies `second`. Variant 1 also fits but comes
    // earlier.
    const test: MedicalTest = {
      _id: 'heart',
      interpretation: types('general'),
      variants: [
        { _id: '1', doctorsList: ['ana'], interpretation: types('first') },
        { _id: '2', doctorsList: ['ana'], interpretation: types('second') },
        { _id: '3', doctorsList: ['ana'], interpretation: [] },
        { _id: '4', doctorsList: ['dan'], interpretation: types('other') },
      ],
    };
    // The doctor has chosen the ways from every filled source, so the filter by choice can't hide
    // a wrong pick of variant.
    const interpretationTypeIds = ['general', 'first', 'second', 'other'];
    const doctor = doctorWith({ medicalTestTypeId: 'heart', interpretationTypeIds });
    expect(supportedTests(doctor, [test])[0]!.interpretations).toEqual(types('second'));
  });
});
