import type { DoctorProfile } from '@model/records/doctor-profile';

/** Entries of a list shown at first, and added by each press of its button. */
export const CAREER_BATCH = 3;

/** One entry of a career list, as it is shown. One without any text still takes its place in the count. */
export interface CareerEntry {
  title?: string | null;
  lines: (string | null | undefined)[];
  /** The first and the last year; without a last one it still lasts. */
  years?: [start: string, end: string];
}

/** The career lists of a profile. A list that doesn't begin with a whole entry was never filled in. */
export function careerOf({
  currentWorkPlace = [],
  workExperience = [],
  conferences = [],
  certifications = [],
  papers = [],
  memberships = [],
  education = [],
}: DoctorProfile) {
  return {
    workPlaces: currentWorkPlace[0]?.workplace
      ? currentWorkPlace.map(({ workplace, address }): CareerEntry => ({
          title: workplace,
          lines: [address],
        }))
      : [],
    workExperience: workExperience[0]?.workplace
      ? workExperience.map(({ workplace, position, startDate, endDate }): CareerEntry => {
          if (!workplace) return { lines: [] };
          return {
            title: position || workplace,
            lines: position ? [workplace] : [],
            years: startDate ? [startDate, endDate ?? ''] : undefined,
          };
        })
      : [],
    conferences: conferences.map(({ name, organizer, location }): CareerEntry => ({
      title: name,
      lines: [organizer, location],
    })),
    certifications: certifications.map(({ title, issuer }): CareerEntry => ({ title, lines: [issuer] })),
    papers: papers.map(({ title, authors }): CareerEntry => ({ title, lines: [authors] })),
    memberships: memberships.map(({ institution }): CareerEntry => ({ title: institution, lines: [] })),
    education: education[0]?.university
      ? education.map(({ degree, university, startDate, endDate }): CareerEntry => ({
          title: degree || 'Licență',
          lines: [university],
          years: endDate ? [startDate ?? '', endDate] : undefined,
        }))
      : [],
  };
}
