import type { MedicalImagisticEntry, MedicalTestEntry } from '@model/records/question-form';
import type { QuestionFile } from '@model/records/question';
import type { Begun } from '@app/payment/question-sender';
import type { Drafts } from '@app/services/drafts';
import type { givenOptions, QuestionFields } from './question-fields';
import type { WizardTarget } from './wizard-target';

type Fields = ReturnType<QuestionFields['getRawValue']>;
/** Kept as the patient's choice only if it is one. */
type GivenOption = keyof ReturnType<typeof givenOptions>;

/** Without the instructions for logging in: they may hold a clinic's password. */
export interface ImagingDraft extends Omit<MedicalImagisticEntry, 'uploadLinkInfo'> {
  lacksLinkInfo: boolean;
}

/** A question as it is kept on the device until it has been sent. */
export interface QuestionDraft extends Omit<Fields, GivenOption>, Partial<Pick<Fields, GivenOption>>, Begun {
  files: readonly QuestionFile[];
  video: QuestionFile | undefined;
  medicalTests: MedicalTestEntry[];
  medicalImagistics: ImagingDraft[];
  /** Some files had not arrived yet: they go with the page. */
  lacksFiles: boolean;
  promoCode: string;
}

/**
 * Yields where the question's draft is kept. A follow-up that was overtaken by another one is found there too: it waits for
 * the next answer.
 */
export function openDraft(drafts: Drafts, target: WizardTarget): string {
  const key = draftKey(target);
  const overtaken = `${target.parent()?.parentId}-fq`;
  const draft = drafts.read<QuestionDraft>(overtaken);
  if (draft && key.endsWith('-fq') && !drafts.read(key)) {
    drafts.write(key, draft);
    drafts.remove(overtaken);
  }
  return key;
}

/** A meeting's notes belong to its doctor, what follows an answer to that question. */
function draftKey({ entry, doctorId, parentId, preference }: WizardTarget): string {
  if (entry!.isVideoMeeting) return `${doctorId()}-vm`;
  if (entry!.isFreeClarification) return `${parentId}-fc`;
  if (entry!.isFollowUp) return `${parentId}-fq`;
  return doctorId() === 'dynamic' ? `dynamic-${preference()}-q` : `${doctorId()}-q`;
}
