import { safeSessionStorage } from '@app/data/browser-storage';
import { linkInfoKey } from '@app/payment/order-sender';
import type { Drafts } from '@app/services/drafts';
import type { Question } from '@model/records/question';
import type { QuestionForm } from '@model/records/question-form';
import type { User } from '@model/records/user';
import { isSameText } from '@model/rules/same-text';
import { VETERINARY_CATEGORY } from '@model/tables/specialties';
import type { givenOptions, QuestionFields } from './question-fields';
import type { WizardContext } from './wizard-context';

type Fields = ReturnType<QuestionFields['getRawValue']>;
type GivenOption = keyof ReturnType<typeof givenOptions>;

/** Text that the character limit cut off. `before` and `after` are the text around the cut, and show where to restore it. */
export interface CutOffText {
  text: string;
  before: string;
  after: string;
}

/** An unsent question, as stored in the browser. */
export type QuestionDraft = Partial<Fields['about']> &
  Omit<Fields, 'about' | 'phoneNumber' | GivenOption> & { phoneNumber?: undefined } & Partial<
    Pick<Fields, GivenOption>
  > &
  Pick<QuestionForm, 'files' | 'video' | 'medicalTests' | 'medicalImagistics'> &
  Pick<QuestionForm, 'promoCode' | 'isVirtualPractice' | 'preference'> & {
    cutOff?: CutOffText;
    startedAt?: number;
  };

/** The storage key for the draft of a question whose doctor became unavailable. */
const unaskedKey = (isVeterinary: boolean) => (isVeterinary ? 'unasked-animal-q' : 'unasked-q');

function move(drafts: Drafts, from: string, to: string, draft = drafts.read<QuestionDraft>(from)!): void {
  drafts.write(to, draft);
  drafts.remove(from);
  const linkInfo = safeSessionStorage.get(linkInfoKey(drafts, from));
  if (linkInfo) safeSessionStorage.set(linkInfoKey(drafts, to), linkInfo);
  safeSessionStorage.remove(linkInfoKey(drafts, from));
}

/**
 * Saves a new question for use with another doctor. Returns false for follow-ups and video meetings, and if another
 * question is already waiting for the next doctor.
 */
export function saveForNextDoctor(
  drafts: Drafts,
  context: WizardContext,
  key: string,
  draft: QuestionDraft,
): boolean {
  const next = unaskedKey(context.isVeterinary());
  if (!key.endsWith('-q') || holdsQuestion(drafts.read(next))) return false;
  move(drafts, key, next, draft);
  return true;
}

export function moveToNextDoctor(drafts: Drafts, { _id, doctorProfile }: User): void {
  const next = unaskedKey(doctorProfile?.category === VETERINARY_CATEGORY);
  if (holdsQuestion(drafts.read(`${_id}-q`)) && !drafts.read(next)) move(drafts, `${_id}-q`, next);
}

export function openDraft(drafts: Drafts, context: WizardContext): string {
  const key = draftKey(context);
  const left = placesLeftFor(key, context).find((place) => {
    const draft = drafts.read<QuestionDraft>(place.key);
    return holdsQuestion(draft) && !wasSent(draft, place.laterQuestions);
  })?.key;
  const own = drafts.read<QuestionDraft>(key);
  if (left && !holdsQuestion(own)) {
    const waiting = drafts.read<QuestionDraft>(left)!;
    // The patient stays anonymous if either draft says so.
    move(drafts, left, key, { ...waiting, anonymous: waiting.anonymous || own?.anonymous });
  }
  return key;
}

/** Returns false if there is no draft, or if it contains only details about the patient. */
const holdsQuestion = (draft?: Partial<QuestionDraft>): boolean =>
  !!draft &&
  [
    draft.title,
    draft.description,
    draft.video,
    draft.files?.length,
    draft.medicalTests?.length,
    draft.medicalImagisticsInterpretation && draft.medicalImagistics?.length,
  ].some(Boolean);

/** Returns true if one of the questions has the draft's text: a sent draft remains if the page closed before the response. */
const wasSent = (
  draft: Partial<QuestionDraft> | undefined,
  questions: DraftPlace['laterQuestions'],
): boolean =>
  questions.some(
    (question) => !!question?.description && isSameText(question.description, draft?.description),
  );

/** Returns the storage keys for the drafts of a follow-up and of a clarification. */
const followUpKeys = (parentId: string | undefined): string[] => [`${parentId}-fq`, `${parentId}-fc`];

/** Returns the unsent text of a follow-up or clarification. */
export const unsentFollowUp = (drafts: Drafts, parentId: string): string | undefined =>
  followUpKeys(parentId)
    .map((key) => drafts.read<QuestionDraft>(key)?.description)
    .find((text) => text);

interface DraftPlace {
  key: string;
  /** The conversation's questions after the one for which the draft was written. */
  laterQuestions: readonly (Question | undefined)[];
}

function placesLeftFor(key: string, context: WizardContext): DraftPlace[] {
  if (key.endsWith('-q')) return [{ key: unaskedKey(context.isVeterinary()), laterQuestions: [] }];
  if (!key.endsWith('-fq')) return [];
  return context
    .thread()
    .flatMap((question, at, thread) =>
      followUpKeys(question?._id).map((key) => ({ key, laterQuestions: thread.slice(at + 1) })),
    )
    .reverse();
}

function draftKey({ entry, doctorId, parentId, preference }: WizardContext): string {
  if (entry!.isVideoMeeting) return `${doctorId()}-vm`;
  if (entry!.isFreeClarification) return `${parentId}-fc`;
  if (entry!.isFollowUp) return `${parentId}-fq`;
  return doctorId() === 'dynamic' ? `dynamic-${preference()}-q` : `${doctorId()}-q`;
}
