/*
 * Serves the lists of doctors, lets administrators reorder a specialty, and records a signed-in
 * user's searches. The specialty lists, the previews and the moves all start from doctorsOf, so a
 * position sent by a client refers to the same order that the lists show. Listed profiles are cut
 * down by withFields before they are returned. A move saves the specialty's order, which doctorsOf
 * reads back on the next call.
 */
import type {
  DirectoryMethods,
  DirectoryPublications,
  DoctorsListCategoryInfo,
  ListedDoctor,
} from '../../model/contract/directory';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { User } from '../../model/records/user';
import { pick } from '../../model/rules/pick';
import { getNewSearchHistory } from '../../model/rules/search';
import { searchType, settings } from '../../model/tables/limits';
import { DoctorCategories } from '../../model/tables/specialties';
import { settingsNamed } from '../data/settings';
import { RequestContext, Handlers, PublicationHandlers, requireRole, requireUser } from '../ddp/handlers';
import { oneOf, optional, record, text } from '../ddp/shapes';

type Doctor = User & Required<Pick<User, 'doctorProfile'>>;

/**
 * Only the first role counts. The check also proves to the compiler that the profile exists, so
 * later code can read it directly.
 */
const isDoctor = (user: User): user is Doctor => user.roles?.[0] === 'doctor' && !!user.doctorProfile;

const statuses = ['green', 'orange', 'red'];

/** Returns a specialty's visible doctors: those with a manual rank first, then the others by availability. */
function doctorsOf({ users, doctorsOrders }: RequestContext, category: string): Doctor[] {
  const order = doctorsOrders.get(category)?.doctorIds ?? [];
  // With two ranked doctors, these get places 0 and 1, and the others get 2 for green, 3 for
  // orange and 4 for red. A doctor without a status counts as red.
  const place = ({ _id, doctorProfile }: Doctor) =>
    order.includes(_id) ? order.indexOf(_id) : order.length + statuses.indexOf(doctorProfile.status ?? 'red');
  return users
    .find(({ doctorProfile }) => doctorProfile?.category === category)
    .filter(isDoctor)
    .filter(({ doctorProfile }) => doctorProfile.verified && !doctorProfile.hidden)
    .sort((a, b) => place(a) - place(b));
}

/** Returns the doctor's id and only these profile fields, because visitors can read the result. */
const withFields = <Field extends keyof DoctorProfile>(
  { _id, doctorProfile }: Doctor,
  fields: readonly Field[],
) => ({ _id, doctorProfile: pick(doctorProfile, fields) });

const described = ['prefix', 'firstName', 'lastName', 'category', 'summary', 'location'] as const;
const pictured = ['profilePicture', 'status'] as const;

/**
 * Adds the first work place to the picked fields, reduced to its name, because the stored entry
 * can also hold an address and a phone number.
 */
const listed = (doctor: Doctor): ListedDoctor => {
  const { _id, doctorProfile } = withFields(doctor, [...described, ...pictured, 'freeAnswer', 'badges']);
  const workPlaces = doctor.doctorProfile.currentWorkPlace?.slice(0, 1);
  const currentWorkPlace = workPlaces?.map(({ workplace }) => ({ workplace }));
  return { _id, doctorProfile: { ...doctorProfile, currentWorkPlace } };
};

const previewsOf = (
  call: RequestContext,
  categories: string[],
  doctorsToPreview: number,
): DoctorsListCategoryInfo =>
  Object.fromEntries(
    categories.map((category) => {
      // The full list is kept for numberOfDoctors, since the preview holds at most
      // doctorsToPreview of them.
      const doctors = doctorsOf(call, category);
      const previewed = doctors.slice(0, doctorsToPreview).map((doctor) => withFields(doctor, pictured));
      return [category, { doctors: previewed, numberOfDoctors: doctors.length }];
    }),
  );

/**
 * Builds the two move methods, which swap a doctor with a neighbour. With [a, b, c], a step of -1
 * from index 2 gives [a, c, b].
 */
const moveBy =
  (step: number) =>
  (call: RequestContext, category: string, from: number): void => {
    requireRole(call, 'admin');
    const doctorIds = doctorsOf(call, category).map(({ _id }) => _id);
    const [moved, other] = [doctorIds[from], doctorIds[from + step]];
    // At either end of the list the neighbour's index is outside it and reads as undefined, so the
    // order stays as it is.
    if (!moved || !other) return;
    doctorIds[from] = other;
    doctorIds[from + step] = moved;
    // The whole visible list is saved, so after the first move each of these doctors has a manual
    // rank and availability no longer places them. A doctor who appears later comes after them.
    call.doctorsOrders.insert({ _id: category, doctorIds });
  };

const searchPick = record({
  type: oneOf(Object.values(searchType)),
  categoryName: optional(text()),
  doctorId: optional(text()),
});

const MAX_PREVIEW_LENGTH = 9;

export const directoryMethods = {
  getPredeterminedDoctorsListCategoryInfo: (call, categories) =>
    previewsOf(call, categories, MAX_PREVIEW_LENGTH),
  getDoctorsListCategoryInfo: (call, start, end, doctorsToPreview) =>
    previewsOf(call, DoctorCategories.slice(start, end), doctorsToPreview),
  getDoctorsByCategory: (call, category) => doctorsOf(call, category).map(listed),
  // Unlike doctorsOf, this keeps hidden doctors and sends their `hidden` field along.
  getDoctorsList: ({ users }) =>
    users
      .find()
      .filter(isDoctor)
      .filter(({ doctorProfile }) => doctorProfile.verified)
      .map((doctor) => withFields(doctor, [...described, 'profilePicture', 'hidden', 'verified'])),
  getSpecialtiesMappingsSettings: (call) => settingsNamed(call, settings.SPECIALTIES_MAPPINGS),
  saveSearchHistory(call, picked) {
    const user = requireUser(call);
    const { type, categoryName, doctorId } = searchPick(picked);
    // Only the field that belongs to the search type is kept, even if the client sent both.
    const entry = type === searchType.CATEGORY ? { type, categoryName } : { type, doctorId };
    const searchHistory = getNewSearchHistory(entry, user.searchHistory, call.now());
    call.users.update(user._id, { searchHistory });
    return searchHistory;
  },
  moveDoctorUpInDoctorList: moveBy(-1),
  moveDoctorDownInDoctorList: moveBy(1),
} satisfies Handlers<DirectoryMethods>;

export const directoryPublications = {
  settingsByName(call, name) {
    // This one setting is for administrators, and the check throws before the table is read.
    if (name === settings.DYNAMIC_DOCTORS_GROUPS) requireRole(call, 'admin');
    return { settings: call.settings.find((record) => record.name === name) };
  },
} satisfies PublicationHandlers<DirectoryPublications>;
