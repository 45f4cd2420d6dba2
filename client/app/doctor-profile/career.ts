/*
 * Turns the career lists of a doctor's profile into entries of one shape, so that jobs, papers,
 * studies and the rest can be displayed alike. A list left undefined in the profile counts as
 * empty, and the entries keep the order of the profile.
 */
import type { DoctorProfile } from '@model/records/doctor-profile';

/** The number of entries visible at first, and added by each click on "show more". */
export const CAREER_BATCH = 3;

export interface CareerEntry {
  title?: string | null;
  lines: (string | null | undefined)[];
  /** An empty end stands for the present. */
  years?: [start: string, end: string];
}

/**
 * Work experience needs a start for its years: 2015 without an end gives ['2015', ''], which
 * stands for "until now". Education needs an end instead: 2010 without a start gives ['', '2010'].
 */
export function careerOf({
  currentWorkPlace = [],
  workExperience = [],
  conferences = [],
  certifications = [],
  papers = [],
  memberships = [],
  education = [],
}: DoctorProfile) {
  // The first row decides for work places, work experience and education: without a workplace or
  // university there, the whole list comes out empty.
  return {
    workPlaces: currentWorkPlace[0]?.workplace
      ? currentWorkPlace.map(({ workplace, address }): CareerEntry => ({
          title: workplace,
          lines: [address],
        }))
      : [],
    workExperience: workExperience[0]?.workplace
      ? workExperience.map(({ workplace, position, startDate, endDate }): CareerEntry => {
          // A later row without a workplace still yields an entry, so the result stays as long as
          // the list.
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
