/*
 * Manages two settings records: the per-specialty options for dynamic questions, and the groups of
 * doctors with a pointer to each specialty's current group. Changes to groups go through one
 * function, which reads the completed record, applies a callback and writes the result with a
 * valid pointer. Administrators call the methods, while leaveAllGroups is exported for use by
 * other server code.
 */
import type { DynamicQuestionsMethods } from '../../model/contract/dynamic-questions';
import type { DynamicDoctorsCategory, DynamicDoctorsGroups } from '../../model/records/settings-record';
import { settings } from '../../model/tables/limits';
import { DoctorCategories } from '../../model/tables/specialties';
import { settingsNamed } from '../data/settings';
import { RequestContext, forAdministrators, Handlers } from '../ddp/handlers';
import { bool, oneOf, refused, text } from '../ddp/shapes';

const specialtyNamed = oneOf(DoctorCategories);

/**
 * Creates the record if it doesn't exist yet, so even reading can write. Specialties without
 * stored groups get an empty entry in the returned copy, so callers can look up any known
 * specialty.
 */
function groupsOf(call: RequestContext): DynamicDoctorsGroups {
  const name = settings.DYNAMIC_DOCTORS_GROUPS;
  const record = settingsNamed(call, name) ?? (call.settings.insert({ name }) as DynamicDoctorsGroups);
  const categories = Object.fromEntries(
    DoctorCategories.map((specialty) => [
      specialty,
      record.categories?.[specialty] ?? { groups: [], currentGroupPointer: 0 },
    ]),
  );
  return { ...record, categories };
}

function change(
  call: RequestContext,
  specialty: string,
  changed: (category: DynamicDoctorsCategory) => Partial<DynamicDoctorsCategory>,
): void {
  const { _id, categories } = groupsOf(call);
  // An unknown specialty is refused here, before its name is used as a key for writing.
  const category = categories![specialtyNamed(specialty)]!;
  const next = { ...category, ...changed(category) };
  // Keeps the pointer on an existing group, or at 0 when no groups are left.
  if (next.currentGroupPointer >= next.groups.length) next.currentGroupPointer = 0;
  call.settings.update(_id, { categories: { ...categories, [specialty]: next } });
}

const without = (groups: string[][], doctorId: string) =>
  groups.map((group) => group.filter((id) => id !== doctorId));

export function leaveAllGroups(call: RequestContext, doctorId: string): void {
  const { categories } = groupsOf(call);
  for (const specialty of DoctorCategories) {
    const isIn = categories![specialty]!.groups.flat().includes(doctorId);
    // The settings are read again inside change, so each round builds on what the previous one
    // wrote. Specialties without the doctor cause no write.
    if (isIn) change(call, specialty, ({ groups }) => ({ groups: without(groups, doctorId) }));
  }
}

export const dynamicQuestionsMethods = forAdministrators({
  getDynamicQuestionsSettings: (call) => settingsNamed(call, settings.DYNAMIC_QUESTIONS_CATEGORIES),
  updateDynamicQuestionSettings(call, specialty, value, field) {
    const name = settings.DYNAMIC_QUESTIONS_CATEGORIES;
    const stored = settingsNamed(call, name) ?? call.settings.insert({ name });
    // The entries are functions so that only the check for the chosen field runs; a response time
    // must not be tested as a boolean. An unknown field name is refused by oneOf before the
    // lookup.
    const taken = {
      categories: () => bool(value),
      categories_response_time: () => text(50)(value),
    }[oneOf(['categories', 'categories_response_time'])(field)]();
    const values = (stored as Partial<Record<typeof field, object>>)[field];
    call.settings.update(stored._id, { [field]: { ...values, [specialtyNamed(specialty)]: taken } });
  },
  getDynamicDoctorsGroups: groupsOf,
  addDoctorToDynamicGroup: (call, doctorId, specialty, number) =>
    change(call, specialty, ({ groups }) => {
      // Throwing inside the callback stops the change before anything is written.
      if (!groups[number] || !call.users.get(doctorId)?.doctorProfile) throw refused();
      // The doctor leaves every group of the specialty before joining the chosen one, so this also
      // moves doctors and can't create duplicates. Emptied groups stay in the list, which keeps
      // the group numbers valid.
      return {
        groups: without(groups, doctorId).map((group, at) => (at === number ? [...group, doctorId] : group)),
      };
    }),
  deleteDoctorFromGroup: (call, doctorId, specialty) =>
    change(call, specialty, ({ groups }) => ({ groups: without(groups, doctorId) })),
  // The new group goes to the end, so the pointer still refers to the same group.
  addNewGroupToCategory: (call, specialty) =>
    change(call, specialty, ({ groups }) => ({ groups: [...groups, []] })),
  deleteGroupFromCategory: (call, number, specialty) =>
    change(call, specialty, ({ groups, currentGroupPointer }) => {
      if (!groups[number]) throw refused();
      // With three groups and the pointer at 2, deleting group 0 moves the pointer to 1, which is
      // the same group as before. Deleting group 2 itself leaves the pointer at 2, past the end,
      // and change resets it to 0.
      return {
        groups: groups.filter((_, at) => at !== number),
        // If an earlier group is deleted, the index of the current group goes down by one.
        currentGroupPointer: currentGroupPointer - Number(number < currentGroupPointer),
      };
    }),
} satisfies Handlers<DynamicQuestionsMethods>);
