import { untracked } from '@angular/core';
import { safeSessionStorage } from '@app/data/browser-storage';
import type { Drafts } from '@app/services/drafts';
import type { QuestionForm } from '@model/records/question-form';
import type { User } from '@model/records/user';
import { VETERINARY_CATEGORY } from '@model/tables/specialties';
import type { givenOptions, QuestionFields } from './question-fields';
import type { WizardContext } from './wizard-context';

type Fields = ReturnType<QuestionFields['getRawValue']>;
/** Kept as the patient's choice only if it is one. */
type GivenOption = keyof ReturnType<typeof givenOptions>;

/** A question as it is kept on the device until it has been sent. */
export type QuestionDraft = Partial<Fields['about']> &
  Omit<Fields, 'about' | 'phoneNumber' | GivenOption> & { phoneNumber?: undefined } & Partial<
    Pick<Fields, GivenOption>
  > &
  Pick<QuestionForm, 'files' | 'video' | 'medicalTests' | 'medicalImagistics'> &
  Pick<QuestionForm, 'promoCode' | 'isVirtualPractice' | 'preference'>;

/** Where a question waits for another doctor, once its own can't be asked any more. Animals have doctors of their own. */
const unaskedKey = (isVeterinary: boolean) => (isVeterinary ? 'unasked-animal-q' : 'unasked-q');

/** Where the tab keeps how to log in to a clinic's images. The device doesn't, since there are passwords in it. */
export const linkInfoKey = (drafts: Drafts, draftKey: string): string =>
  `${untracked(drafts.userId)}-${draftKey}-link-info`;

function move(drafts: Drafts, from: string, to: string, draft = drafts.read<QuestionDraft>(from)!): void {
  drafts.write(to, draft);
  drafts.remove(from);
  const [left, next] = [from, to].map((key) => linkInfoKey(drafts, key)) as [string, string];
  const linkInfo = safeSessionStorage.get(left);
  if (linkInfo) safeSessionStorage.set(next, linkInfo);
  safeSessionStorage.remove(left);
}

/** Leaves a new question to whomever the patient asks next. */
export function passOn(drafts: Drafts, target: WizardContext, key: string, draft: QuestionDraft): void {
  if (key.endsWith('-q')) move(drafts, key, unaskedKey(target.isVeterinary()), draft);
}

/** The same for a text whose doctor went away before it was sent. */
export function passOnFrom(drafts: Drafts, { _id, doctorProfile }: User): void {
  const next = unaskedKey(doctorProfile?.category === VETERINARY_CATEGORY);
  if (drafts.read(`${_id}-q`) && !drafts.read(next)) move(drafts, `${_id}-q`, next);
}

/**
 * Yields where the question's draft is kept. One that has lost its place is found there too: a question whose doctor
 * couldn't be asked, a clarification that nobody needs any more, or a follow-up that was overtaken by another one and waits
 * for the next answer.
 */
export function openDraft(drafts: Drafts, target: WizardContext): string {
  const key = draftKey(target);
  const left = placesLeftFor(key, target).find((other) => drafts.read(other));
  if (left && !drafts.read(key)) move(drafts, left, key);
  return key;
}

function placesLeftFor(key: string, target: WizardContext): string[] {
  if (key.endsWith('-q')) return [unaskedKey(target.isVeterinary())];
  return key.endsWith('-fq') ? [`${target.parentId}-fc`, `${target.parent()?.parentId}-fq`] : [];
}

/** A meeting's notes belong to its doctor, what follows an answer to that question. */
function draftKey({ entry, doctorId, parentId, preference }: WizardContext): string {
  if (entry!.isVideoMeeting) return `${doctorId()}-vm`;
  if (entry!.isFreeClarification) return `${parentId}-fc`;
  if (entry!.isFollowUp) return `${parentId}-fq`;
  return doctorId() === 'dynamic' ? `dynamic-${preference()}-q` : `${doctorId()}-q`;
}
