/*
 * Builds feature flags and settings records for demo data. The flags are a constant derived from
 * `FlagTypes`, while `demoSettings` is a function because its doctor groups depend on the users
 * passed in. The specialties in `dynamicSpecialties` serve both as the switch for a category and
 * as its promised response time, so the two can't drift apart.
 */
import type { FeatureFlag } from '../../model/records/feature-flag';
import type { SettingsRecord } from '../../model/records/settings-record';
import type { User } from '../../model/records/user';
import { FlagTypes } from '../../model/tables/feature-flags';
import { settings } from '../../model/tables/limits';
import { DoctorCategories } from '../../model/tables/specialties';
import { demoId } from './demo-values';
import { doctorHelp, patientHelp } from './help-questions';

/**
 * Flags are on by default, so a new entry in `FlagTypes` is active in the demo unless its label is
 * added here.
 */
const switchedOff: string[] = [
  FlagTypes.MAINTENANCE.label,
  FlagTypes.NUDGE.label,
  FlagTypes.EXCEED_ANSWER_TIME.label,
  FlagTypes.DOCTOR_APP_REVIEW.label,
  FlagTypes.VIDEO_CONSULTATIONS.label,
];

export const demoFlags = Object.values(FlagTypes).map(({ name, label }): FeatureFlag => ({
  _id: demoId(label),
  name,
  label,
  active: !switchedOff.includes(label),
  ...(label === FlagTypes.VIDEO_FILES.label && {
    categories: [
      'Dermatovenerologie',
      'Pediatrie',
      'Neurologie',
      'Ortopedie și traumatologie',
      'Medicină veterinară',
    ],
  }),
}));

/**
 * The keys must be spelled exactly as in `DoctorCategories`. A key that differs would still show
 * up among the response times, but its category would be marked false.
 */
const dynamicSpecialties = {
  'Medicină internă': '<1 oră',
  Dermatovenerologie: '<30 minute',
  Pediatrie: '<30 minute',
  Cardiologie: '<1 oră',
  'Medicină de familie': '<1 oră',
  'Ortopedie și traumatologie': '2-4 ore',
};

/**
 * Takes the status as it is at the time of the call; a doctor who turns green later isn't added to
 * the groups.
 */
const onlineDoctors = (doctors: User[], category: string) =>
  doctors
    .filter(({ doctorProfile }) => doctorProfile?.category === category && doctorProfile.status === 'green')
    .map(({ _id }) => _id);

/**
 * Cuts the ids into runs of `size`, keeping their order: seven ids with size 3 give groups of 3, 3
 * and 1, and no ids give no groups. `size` must be at least 1, because with 0 the list never gets
 * shorter and the recursion doesn't end.
 */
const groupsOf = (ids: string[], size: number): string[][] =>
  ids.length ? [ids.slice(0, size), ...groupsOf(ids.slice(size), size)] : [];

export const demoSettings = (doctors: User[]): SettingsRecord[] => [
  { _id: demoId('referral'), name: settings.REFERRAL_SETTINGS, rewardValue: 10, discountValue: 10 },
  {
    _id: demoId('dynamic categories'),
    name: settings.DYNAMIC_QUESTIONS_CATEGORIES,
    categories: Object.fromEntries(
      DoctorCategories.map((category) => [category, category in dynamicSpecialties]),
    ),
    categories_response_time: dynamicSpecialties,
  },
  {
    _id: demoId('dynamic groups'),
    name: settings.DYNAMIC_DOCTORS_GROUPS,
    categories: Object.fromEntries(
      DoctorCategories.map((category) => [
        category,
        { groups: groupsOf(onlineDoctors(doctors, category), 3), currentGroupPointer: 0 },
      ]),
    ),
  },
  { _id: demoId('faq'), name: settings.FAQ_SETTINGS, patient: patientHelp, doctor: doctorHelp },
  {
    _id: demoId('mappings'),
    name: settings.SPECIALTIES_MAPPINGS,
    mappings: {
      Cardiologie: { 0: 'Medicină internă' },
      Dermatovenerologie: { 0: 'Alergologie si Imunologie Clinică' },
      Psihologie: { 0: 'Psihiatrie' },
      Stomatologie: { 0: 'Ortodonție', 1: 'Parodontologie' },
      'Nutriție, diete, stil de viață': { 0: 'Diabet zaharat, nutriție și boli metabolice' },
    },
  },
];
