/*
 * Tests how the stored jobs and studies of a doctor become the entries shown in the profile: when
 * a list is hidden, what serves as a title and when years appear.
 */
import type { DoctorProfile } from '@model/records/doctor-profile';
import { careerOf } from './career';

/**
 * Adds the names, so that each test gives only the fields it is about.
 */
const career = (profile: Partial<DoctorProfile>) =>
  careerOf({ firstName: 'Ana', lastName: 'Pop', ...profile });

describe("a doctor's profile", () => {
  it('the list of jobs or studies is hidden if the first entry has no institution, even if later entries have one', () => {
    const { workPlaces, workExperience, education } = career({
      currentWorkPlace: [{ address: 'Str. Teilor' }, { workplace: 'Clinica' }],
      workExperience: [{ position: 'Medic' }, { workplace: 'Clinica' }],
      education: [{ degree: 'Master' }, { university: 'Cluj' }],
    });
    expect([workPlaces, workExperience, education]).toEqual([[], [], []]);
  });

  it('a job without a position has the workplace as its title', () => {
    const { workExperience } = career({
      workExperience: [
        { workplace: 'Clinica', position: 'Medic', startDate: '2015', endDate: null },
        { workplace: 'Spitalul', endDate: '2015' },
        { position: 'Rezident' },
      ],
    });
    // A job's years depend on the start date: without one, the end date 2015 isn't shown. The last
    // job has no workplace and gets no title, although it has a position. toEqual() treats
    // undefined properties as missing.
    expect(workExperience).toEqual([
      { title: 'Medic', lines: ['Clinica'], years: ['2015', ''] },
      { title: 'Spitalul', lines: [], years: undefined },
      { lines: [] },
    ]);
  });

  it('the years of a degree are shown only if the end date is known', () => {
    const { education } = career({
      education: [
        { university: 'Cluj', endDate: '2005' },
        { university: 'Iași', degree: 'Doctorat', startDate: '2011' },
      ],
    });
    // Unlike for jobs, a missing start date leaves an empty first year here. A missing degree gets
    // the title Licență.
    expect(education.map(({ title, years }) => [title, years])).toEqual([
      ['Licență', ['', '2005']],
      ['Doctorat', undefined],
    ]);
  });
});
