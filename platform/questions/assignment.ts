import type { Question } from '../../model/records/question';
import { settings } from '../../model/tables/limits';
import { dynamicDoctor } from '../../model/tables/pseudo-doctors';
import type { Backend } from '../backend';
import { settingsNamed } from '../data/settings';
import { linkTo, notifyUser } from '../notifications/notify';
import { scheduleNextGroup } from '../scheduled-events/schedule';

/** Sends the question to these doctors, and tells those who didn't have it. */
export function assignDoctors(backend: Backend, questionId: string, doctorIds: string[]): void {
  const { title, chosenDoctor, assignedDoctors = [] } = backend.questions.get(questionId) ?? {};
  const added = doctorIds.filter((id) => !assignedDoctors.some(({ doctorId }) => doctorId === id));
  const assignedAt = backend.now();
  backend.questions.update(questionId, {
    assignedDoctors: [...assignedDoctors, ...added.map((doctorId) => ({ doctorId, assignedAt }))],
  });
  const topic = chosenDoctor === dynamicDoctor._id ? 'dynamic' : 'account';
  const notification = {
    text: `Ai primit o întrebare nouă: „${title}”`,
    ...linkTo(questionId),
  };
  added.forEach((doctorId) => notifyUser(backend, doctorId, notification, topic));
}

export function unassignDoctor({ questions }: Backend, questionId: string, doctorId: string): void {
  questions.update(questionId, ({ assignedDoctors }) => ({
    assignedDoctors: assignedDoctors?.filter((assigned) => assigned.doctorId !== doctorId),
  }));
}

/**
 * Sends a question to the first available doctor on to the specialty's next group of doctors. The groups take
 * turns, so that each gets its share of the questions.
 */
export function assignNextGroup(backend: Backend, questionId: string): void {
  const question = backend.questions.get(questionId);
  if (!question) return;
  const { preference = '', assignedDoctors = [], numberOfGroupsAssigned = 0 } = question;
  const record = settingsNamed(backend, settings.DYNAMIC_DOCTORS_GROUPS);
  const { groups = [], currentGroupPointer = 0 } = record?.categories?.[preference] ?? {};
  const inTurn = groups.map((_, turn) => (currentGroupPointer + turn) % groups.length);
  const next = inTurn.find(
    (index) => !assignedDoctors.some(({ doctorId }) => groups[index]!.includes(doctorId)),
  );
  if (!record || next === undefined) return;

  backend.settings.update(record._id, {
    categories: {
      ...record.categories,
      [preference]: { groups, currentGroupPointer: (next + 1) % groups.length },
    },
  });
  backend.questions.update(questionId, { numberOfGroupsAssigned: numberOfGroupsAssigned + 1 });
  assignDoctors(backend, questionId, groups[next]!);
  scheduleNextGroup(backend, question);
}

/** Sends a paid question to whom it is for. Where the platform picks the doctor, an administrator does so later. */
export function assignChosenDoctor(backend: Backend, { _id, chosenDoctor }: Question): void {
  if (chosenDoctor === dynamicDoctor._id) assignNextGroup(backend, _id);
  else if (backend.users.get(chosenDoctor)?.doctorProfile) assignDoctors(backend, _id, [chosenDoctor!]);
}
