/*
 * Restores the saved draft of a question when the service is created, then derives a new draft
 * from the form, attachments and interpretations whenever they change. Restoring spreads the draft
 * over several places: the form, the order's code, the shared uploads and newly added rows. It
 * finishes before the keeping starts, and only the check for missing files runs on afterwards.
 */
import { computed, inject, Injectable } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { valueOf } from '@app/kit/form/form-value';
import { Toasts } from '@app/kit/toast/toasts';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts, keepDraft } from '@app/services/drafts';
import { missingFilesNotice } from '@app/services/uploads/missing-files';
import type { QuestionFile } from '@model/records/question';
import { QuestionAttachments } from './question-attachments';
import { passOn, QuestionDraft } from './question-draft';
import { QuestionInterpretations } from './question-interpretations';
import { WizardTarget } from './wizard-target';
import { WrittenQuestion } from './written-question';

/** Puts the question's draft in place, and keeps it from then on. */
@Injectable()
export class KeptQuestion {
  private readonly analytics = inject(AnalyticsService);
  private readonly attachments = inject(QuestionAttachments);
  private readonly drafts = inject(Drafts);
  private readonly interpretations = inject(QuestionInterpretations);
  private readonly target = inject(WizardTarget);
  private readonly tellMissingFiles = missingFilesNotice();
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly written = inject(WrittenQuestion);

  /** Came from a practice. Elsewhere they would be pictures that nobody can read: they wait for the next practice. */
  private documents: readonly QuestionFile[] = [];
  private readonly typedCode = valueOf(this.written.order.reduction.code);
  /**
   * Priority and extendedChars are saved only if they are dirty, so a mere default isn't later
   * restored as a choice. The waiting documents are put back among the files, or the next save
   * would lose them. They are a plain field that this signal doesn't track, which works because
   * they are set before its first read.
   */
  private readonly draft = computed((): QuestionDraft => {
    const { files, video, medicalTests } = this.written.question();
    const { priority, extendedChars, ...fields } = this.written.fields();
    const { controls } = this.written.form;
    return {
      ...fields,
      priority: controls.priority.dirty ? priority : undefined,
      extendedChars: controls.extendedChars.dirty ? extendedChars : undefined,
      begunAt: this.written.order.begunAt,
      files: [...this.documents, ...files],
      video: video ?? undefined,
      medicalTests,
      medicalImagistics: this.interpretations.imaging.list().map((row) => row.draft()),
      lacksFiles: !this.written.areFilesReady(),
      promoCode: this.typedCode(),
    };
  });

  /**
   * The stored draft is read and restored before keepDraft is set up. In the other order, the
   * draft of a still empty form could replace the stored one.
   */
  constructor() {
    const { draftKey, order } = this.written;
    const stored = this.drafts.read<QuestionDraft>(draftKey);
    if (stored) this.restore(stored);
    keepDraft(
      () => draftKey,
      // While it is being sent, the draft rests; once it is sent, there is none.
      () => (order.isBusy() ? undefined : this.draft()),
    );
  }

  /** The doctor can't be asked any more, but others can. */
  leaveToOthers(): void {
    // Takes the draft as it stands now, including the typed code and the documents that are
    // waiting.
    passOn(this.drafts, this.target, this.written.draftKey, this.draft());
  }

  /**
   * Any field may be absent from a stored draft, so lists and flags get defaults. What is left in
   * fields is meant for the form.
   */
  private restore({
    files = [],
    video,
    medicalTests = [],
    medicalImagistics = [],
    promoCode = '',
    lacksFiles = false,
    ...fields
  }: Partial<QuestionDraft>): void {
    const { form, order } = this.written;
    const { images, videos } = this.attachments;
    const { tests, imaging, offers } = this.interpretations;
    const { isPractice, entry } = this.target;
    this.analytics.log('RestoreQuestionModalCache');
    form.patchValue(fields);
    // Patching leaves controls pristine. Without marking them dirty, the next draft would omit a
    // choice that the patient had made earlier.
    for (const name of ['priority', 'extendedChars'] as const) {
      // In a practice there is nothing to choose.
      if (fields[name] !== undefined && !isPractice) form.controls[name].markAsDirty();
    }
    order.reduction.code.setValue(promoCode);
    // Practices and free clarifications keep PDF files among the images. Elsewhere they are split
    // off: of "a.jpg" and "b.pdf", the first is restored and the second waits in documents. The
    // assertion relies on an entry being there whenever the target isn't a practice.
    if (!isPractice && !entry!.isFreeClarification) {
      this.documents = files.filter(({ type }) => type === 'application/pdf');
    }
    // Comparing by identity is enough, as the documents were filtered from this same array.
    images.restore(files.filter((file) => !this.documents.includes(file)));
    if (this.documents.length) {
      // The separate option for tests can be suggested only if the doctor offers any.
      const advice = offers.tests().length
        ? 'Dacă sunt analize, le poți adăuga la „Adaugă analize”.'
        : 'Aici se pot trimite doar imagini.';
      this.toasts.warning(
        this.translate.instant(advice),
        this.translate.instant('Documentele PDF nu sunt atașate.'),
      );
    }
    videos.restore(video ? [video] : []);
    // Each saved test gets a new row. Patching its type also enables the subtype through the row's
    // own subscription, and the reports are restored separately because they aren't part of the
    // form.
    for (const { files: reports, ...entry } of medicalTests) {
      const row = tests.add();
      row.form.patchValue(entry);
      row.reports.restore(reports);
    }
    for (const { files: reports, archive, lacksLinkInfo, ...entry } of medicalImagistics) {
      const row = imaging.add();
      // Rows call array methods on the subtypes, so an entry without them gets an empty list.
      row.form.patchValue({ ...entry, medicalImagisticSubtype: entry.medicalImagisticSubtype ?? [] });
      row.reports.restore(reports);
      row.archives.restore(archive);
      if (lacksLinkInfo) row.askForLinkInfo();
    }
    // Not awaited, since a constructor can't wait. The notice appears if the draft was saved with
    // unfinished uploads or if a file is missing now.
    void this.written.hasAllFiles().then((hasAll) => {
      // What was sent after all has taken its files along.
      if ((lacksFiles || !hasAll) && !order.sent()) this.tellMissingFiles();
    });
  }
}
