import { computed, DestroyRef, effect, inject, Injectable, untracked } from '@angular/core';
import { safeSessionStorage } from '@app/data/browser-storage';
import { falseIfRefused, retryUntilAnswered } from '@app/data/connection-errors';
import { TranslateService } from '@app/i18n/translate.service';
import { formValue } from '@app/kit/form/form-value';
import { Toasts } from '@app/kit/toast/toasts';
import { linkInfoKey } from '@app/payment/order-sender';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts, keepDraft } from '@app/services/drafts';
import { descriptionLimit } from '@app/services/question-rules';
import type { FileUploads } from '@app/services/uploads/file-uploads';
import { missingFilesNotice } from '@app/services/uploads/missing-files';
import { QuestionAttachments } from './question-attachments';
import { saveForNextDoctor, QuestionDraft } from './question-draft';
import { QuestionInterpretations } from './question-interpretations';
import { WizardContext } from './wizard-context';
import { attachOptions, WizardStore } from './wizard-store';

/** Drafts include unfinished uploads, so that a restored draft can report lost files. */
const filesOf = ({ items }: FileUploads) => items().map(({ uuid, type, name }) => ({ uuid, type, name }));

@Injectable()
export class DraftAutosave {
  private readonly analytics = inject(AnalyticsService);
  private readonly attachments = inject(QuestionAttachments);
  private readonly destroyRef = inject(DestroyRef);
  private readonly drafts = inject(Drafts);
  private readonly interpretations = inject(QuestionInterpretations);
  private readonly context = inject(WizardContext);
  private readonly showMissingFilesNotice = missingFilesNotice();
  private readonly store = inject(WizardStore);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);

  isSavedForNextDoctor = false;
  private readonly linkInfoKey = linkInfoKey(this.drafts, this.store.draftKey);
  private readonly typedCode = formValue(this.store.order.reduction.code);
  private readonly draft = computed((): QuestionDraft => {
    const { about, description, priority, extendedChars, ...fields } = this.store.fields();
    const { controls } = this.store.form;
    const { tests, imaging } = this.interpretations;
    return {
      ...about,
      nickname: about.anonymous ? undefined : about.nickname,
      ...fields,
      // Cut off what a phone keyboard adds beyond the limit before a word is complete: a restored text that is too long
      // would turn on the paid option "extra characters".
      description: controls.extendedChars.dirty
        ? description
        : description.slice(0, descriptionLimit(extendedChars)),
      cutOff: this.store.cutOff(),
      phoneNumber: undefined,
      priority: controls.priority.dirty ? priority : undefined,
      extendedChars: controls.extendedChars.dirty ? extendedChars : undefined,
      files: filesOf(this.attachments.images),
      video: filesOf(this.attachments.videos)[0],
      medicalTests: tests.list().map((row) => ({ ...row.value(), files: filesOf(row.reports) })),
      medicalImagistics: imaging.list().map((row) => ({
        ...row.value(),
        uploadLinkInfo: '',
        archive: filesOf(row.archives),
        files: filesOf(row.reports),
      })),
      promoCode: this.typedCode(),
      isVirtualPractice: this.context.isPractice,
      preference: this.context.preference(),
      // `untracked`, so that an unchanged form isn't saved.
      startedAt: untracked(this.store.order.sender.startedAt),
    };
  });

  constructor() {
    const { draftKey, order } = this.store;
    const stored = this.drafts.read<QuestionDraft>(draftKey);
    try {
      if (stored) this.restore(stored);
    } catch (error) {
      console.warn('Not restored', error);
      this.drafts.remove(draftKey);
    }
    keepDraft(
      () => draftKey,
      // Don't save while the question is being sent.
      () => (order.isBusy() ? undefined : this.draft()),
    );
    const keepLinkInfo = () => {
      // Don't save while the order is being sent, because `OrderSender` then deletes the instructions.
      if (order.isBusy()) return;
      const linkInfo = this.interpretations.imaging.list().map((row) => row.linkInfo());
      if (linkInfo.some(Boolean)) safeSessionStorage.set(this.linkInfoKey, JSON.stringify(linkInfo));
      else safeSessionStorage.remove(this.linkInfoKey);
    };
    effect(keepLinkInfo);
    // Also save directly on input, because the wizard may close before the effect runs.
    addEventListener('input', keepLinkInfo);
    this.destroyRef.onDestroy(() => removeEventListener('input', keepLinkInfo));
  }

  saveForNextDoctor(): void {
    const { draftKey } = this.store;
    this.isSavedForNextDoctor = saveForNextDoctor(this.drafts, this.context, draftKey, this.draft());
  }

  private restore(draft: Partial<QuestionDraft>): void {
    const { form, order } = this.store;
    const { images, videos } = this.attachments;
    const { tests, imaging } = this.interpretations;
    this.analytics.log('RestoreQuestionModalCache');
    const present = Object.entries(draft).filter(([, value]) => value !== null);
    const fields: Partial<QuestionDraft> = Object.fromEntries(present);
    const { files = [], video, medicalTests = [] } = fields;
    // Ignore medical images that aren't selected: a clarification's draft has an empty entry for each.
    const medicalImagistics = (fields.medicalImagisticsInterpretation && fields.medicalImagistics) || [];
    form.patchValue({ ...fields, priority: undefined, extendedChars: undefined, about: fields });
    // The form for medical tests starts with both options selected. The draft may lack them if it comes from another
    // doctor's form, or from the payment step, which deselects empty options.
    if (this.context.interpretsOnly())
      form.patchValue({ medicalTestsInterpretation: true, medicalImagisticsInterpretation: true });
    // Don't restore priority and extra characters for practices, whose prices include both.
    if (!this.context.isPractice && !fields.isVirtualPractice) {
      for (const name of ['priority', 'extendedChars'] as const) {
        const value = fields[name];
        if (value === undefined) continue;
        form.controls[name].setValue(value);
        form.controls[name].markAsDirty();
      }
    }
    if (fields.cutOff) this.store.cutOff.set(fields.cutOff);
    order.reduction.code.setValue(fields.promoCode ?? '');
    const taken = files.filter(({ type }) => this.context.takesDocuments() || type !== 'application/pdf');
    images.restore(taken);
    // A clarification's draft has pictures, but not this option.
    if (taken.length && !this.context.entry!.isFreeClarification) form.controls.attachImage.setValue(true);
    videos.restore(video ? [video] : []);
    for (const { files: reports = [], ...entry } of medicalTests) {
      const row = tests.add();
      row.form.patchValue(entry);
      row.reports.restore(reports);
    }
    const linkInfo: string[] = JSON.parse(safeSessionStorage.get(this.linkInfoKey) ?? '[]');
    medicalImagistics.forEach(({ files: reports = [], archive = [], ...entry }, at) => {
      const row = imaging.add();
      const { medicalImagisticSubtype, uploadLinkInfo } = entry;
      row.form.patchValue({
        ...entry,
        medicalImagisticSubtype: medicalImagisticSubtype ?? [],
        uploadLinkInfo: linkInfo[at] ?? uploadLinkInfo,
      });
      row.reports.restore(reports);
      row.archives.restore(archive);
    });
    void this.reportMissingFiles(taken.length < files.length);
  }

  /**
   * Removes files that the server has lost or can't check, and shows a notice if any file is missing. Except in
   * follow-ups, a message also mentions the restored files. `isAnyRefused` is true if this form doesn't accept a file of
   * the draft.
   */
  private async reportMissingFiles(isAnyRefused: boolean): Promise<void> {
    const { imaging } = this.interpretations;
    // Read both values before the check, which removes lost archives. During the check, the patient may edit the name.
    const archived = imaging.list().filter((row) => !row.archives.isEmpty());
    const { nickname } = this.store.question();
    const hasAll = await retryUntilAnswered(() => this.store.hasAllFiles(falseIfRefused));
    // Don't report files after the form has closed, or after sending, because sending moves them.
    if (this.destroyRef.destroyed || this.store.order.sender.sent()) return;
    if (!this.context.entry!.isFollowUp && this.store.hasFiles()) {
      const text = this.translate.instant('Continui întrebarea începută, cu fișierele ei, pentru');
      this.toasts.info(`${text} ${nickname || this.translate.instant('Anonim')}.`);
    }
    if (hasAll && !isAnyRefused) return;
    this.showMissingFilesNotice();
    this.store.deselectEmptyOptions(attachOptions);
    // Clarifications keep an entry for each medical image, so that the patient can upload it again.
    if (this.context.entry!.isFreeClarification) return;
    const lost = archived.filter((row) => !row.hasSource());
    lost.forEach((row) => imaging.remove(row));
    if (lost.length && !this.context.interpretsOnly())
      this.store.deselectEmptyOptions(['medicalImagisticsInterpretation']);
  }
}
