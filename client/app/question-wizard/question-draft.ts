import { computed, inject, Signal } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { valueOf } from '@app/kit/form/form-value';
import { Toasts } from '@app/kit/toast/toasts';
import type { MedicalImagisticEntry, MedicalTestEntry } from '@model/records/question-form';
import type { QuestionFile } from '@model/records/question';
import type { User } from '@model/records/user';
import { VETERINARY_CATEGORY } from '@model/tables/specialties';
import type { Begun } from '@app/payment/question-sender';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts, keepDraft } from '@app/services/drafts';
import { missingFilesNotice } from '@app/services/uploads/missing-files';
import type { givenOptions, QuestionFields } from './question-fields';
import { QuestionAttachments } from './question-attachments';
import { QuestionInterpretations } from './question-interpretations';
import { WizardTarget } from './wizard-target';
import type { WrittenQuestion } from './written-question';

type Fields = ReturnType<QuestionFields['getRawValue']>;
/** Kept as the patient's choice only if it is one. */
type GivenOption = keyof ReturnType<typeof givenOptions>;

/** Without the instructions for logging in: they may hold a clinic's password. */
export interface ImagingDraft extends MedicalImagisticEntry {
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

/** Where a question waits for another doctor, once its own can't be asked any more. Animals have doctors of their own. */
const unaskedKey = (isVeterinary: boolean) => (isVeterinary ? 'unasked-animal-q' : 'unasked-q');

/** Leaves a new question to whomever the patient asks next. */
export function passOn(drafts: Drafts, target: WizardTarget, key: string, draft: QuestionDraft): void {
  if (!key.endsWith('-q')) return;
  drafts.write(unaskedKey(target.isVeterinary()), draft);
  drafts.remove(key);
}

/** The same for a text whose doctor went away before it was sent. Says whether a text waits for the next one. */
export function passOnFrom(drafts: Drafts, { _id, doctorProfile }: User): boolean {
  const next = unaskedKey(doctorProfile?.category === VETERINARY_CATEGORY);
  const draft = drafts.read<QuestionDraft>(`${_id}-q`);
  if (draft && !drafts.read(next)) {
    drafts.write(next, draft);
    drafts.remove(`${_id}-q`);
  }
  return !!drafts.read(next);
}

/**
 * Yields where the question's draft is kept. One that has lost its place is found there too: a question whose doctor
 * couldn't be asked, or a follow-up that was overtaken by another one and waits for the next answer.
 */
export function openDraft(drafts: Drafts, target: WizardTarget): string {
  const key = draftKey(target);
  const left = key.endsWith('-q') ? unaskedKey(target.isVeterinary()) : `${target.parent()?.parentId}-fq`;
  const draft = drafts.read<QuestionDraft>(left);
  if (draft && /-f?q$/.test(key) && !drafts.read(key)) {
    drafts.write(key, draft);
    drafts.remove(left);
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

/** Puts the draft in place, and keeps it from then on. */
export function followDraft(written: WrittenQuestion): Signal<QuestionDraft> {
  const { form, order } = written;
  const { images, videos } = inject(QuestionAttachments);
  const { tests, imaging, offers } = inject(QuestionInterpretations);
  const { isPractice, entry } = inject(WizardTarget);
  const analytics = inject(AnalyticsService);
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const tellMissingFiles = missingFilesNotice();

  /** Came from a practice. Elsewhere they would be pictures that nobody can read: they wait for the next practice. */
  let documents: readonly QuestionFile[] = [];

  const restore = ({
    files = [],
    video,
    medicalTests = [],
    medicalImagistics = [],
    promoCode = '',
    lacksFiles = false,
    ...fields
  }: Partial<QuestionDraft>) => {
    analytics.log('RestoreQuestionModalCache');
    form.patchValue(fields);
    for (const name of ['priority', 'extendedChars'] as const) {
      // In a practice there is nothing to choose.
      if (fields[name] !== undefined && !isPractice) form.controls[name].markAsDirty();
    }
    order.reduction.code.setValue(promoCode);
    if (!isPractice && !entry!.isFreeClarification) {
      documents = files.filter(({ type }) => type === 'application/pdf');
    }
    images.restore(files.filter((file) => !documents.includes(file)));
    if (documents.length) {
      const advice = offers.tests().length
        ? 'Dacă sunt analize, le poți adăuga la „Adaugă analize”.'
        : 'Aici se pot trimite doar imagini.';
      toasts.warning(translate.instant(advice), translate.instant('Documentele PDF nu sunt atașate.'));
    }
    videos.restore(video ? [video] : []);
    for (const { files: reports, ...entry } of medicalTests) {
      const row = tests.add();
      row.form.patchValue(entry);
      row.reports.restore(reports);
    }
    for (const { files: reports, archive, lacksLinkInfo, ...entry } of medicalImagistics) {
      const row = imaging.add();
      row.form.patchValue({ ...entry, medicalImagisticSubtype: entry.medicalImagisticSubtype ?? [] });
      row.reports.restore(reports);
      row.archives.restore(archive);
      if (lacksLinkInfo) row.askForLinkInfo();
    }
    void written.hasAllFiles().then((hasAll) => {
      // What was sent after all has taken its files along.
      if ((lacksFiles || !hasAll) && !order.sent()) tellMissingFiles();
    });
  };
  const stored = inject(Drafts).read<QuestionDraft>(written.draftKey);
  if (stored) restore(stored);

  const typedCode = valueOf(order.reduction.code);
  const draft = computed((): QuestionDraft => {
    const { files, video, medicalTests } = written.question();
    const { priority, extendedChars, ...fields } = written.fields();
    const { controls } = form;
    return {
      ...fields,
      priority: controls.priority.dirty ? priority : undefined,
      extendedChars: controls.extendedChars.dirty ? extendedChars : undefined,
      begunAt: order.begunAt,
      files: [...documents, ...files],
      video: video ?? undefined,
      medicalTests,
      medicalImagistics: imaging.list().map((row) => row.draft()),
      lacksFiles: !written.areFilesReady(),
      promoCode: typedCode(),
    };
  });
  keepDraft(
    () => written.draftKey,
    // While it is being sent, the draft rests; once it is sent, there is none.
    () => (order.isBusy() ? undefined : draft()),
  );
  return draft;
}
