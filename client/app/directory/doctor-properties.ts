/*
 * Turns a doctor into the fields that analytics events report.
 */
import type { AnalyticsFields } from '@app/services/analytics-fields';
import type { SearchedDoctor } from '@model/contract/directory';

interface Doctor {
  _id: string;
  doctorProfile: Pick<SearchedDoctor['doctorProfile'], 'firstName' | 'lastName' | 'category' | 'summary'>;
}

export const doctorProperties = ({ _id, doctorProfile }: Doctor): AnalyticsFields => {
  const { firstName, lastName, category, summary } = doctorProfile;
  // A missing or empty specialty or category adds no key at all, because spreading a falsy value
  // adds nothing.
  return {
    doctorId: _id,
    doctorDisplayName: `Dr. ${firstName} ${lastName}`,
    ...(summary?.specialty && { doctorSpecialty: summary.specialty }),
    ...(category && { doctorCategory: category }),
  };
};
