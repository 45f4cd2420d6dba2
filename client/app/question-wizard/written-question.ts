import { computed, inject, Injectable, signal } from '@angular/core';
import { followRecord, valueOf } from '@app/kit/form/form-value';
import { OpenOrder } from '@app/payment/open-order';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts, keepDraft } from '@app/services/drafts';
import { missingFilesNotice } from '@app/services/uploads/missing-files';
import type { VeterinaryDetails } from '@model/records/question';
import type { VideoMeetingDetails } from '@model/records/video-meeting';
import { isEqual } from '@model/ddp/ejson';
import { PlatformError } from '@model/ddp/messages';
import { questionLines } from '@model/rules/order-lines';
import { QuestionAttachments } from './question-attachments';
import { openDraft, passOn, QuestionDraft } from './question-draft';
import { givenOptions, questionFields } from './question-fields';
import { QuestionInterpretations } from './question-interpretations';
import { WizardTarget } from './wizard-target';

/** Why an order stops whose files are gone: the patient has to attach them once more, or do without. */
export const FILES_LOST = 'Files lost';

/** Everything that the patient has put together so far, what it costs, and its draft. */
@Injectable()
export class WrittenQuestion {
  private readonly analytics = inject(AnalyticsService);
  private readonly attachments = inject(QuestionAttachments);
  private readonly drafts = inject(Drafts);
  private readonly interpretations = inject(QuestionInterpretations);
  private readonly target = inject(WizardTarget);
  private readonly tellMissingFiles = missingFilesNotice();

  readonly form = questionFields();
  readonly fields = valueOf(this.form);
  /** The chosen slot of a video meeting. */
  readonly videoMeetingDetails = signal<VideoMeetingDetails | null>(null);

  /** As it is sent, but for codes and credits. An option that was left empty, or has no place in sight, counts as none. */
  readonly question = computed(() => {
    const { about, phoneNumber, ...fields } = this.fields();
    const entry = this.target.entry!;
    const { takesTests, takesImaging } = this.interpretations;
    const files = [...this.attachments.images.files()];
    const video = this.attachments.videos.files()[0] ?? null;
    const medicalTests = this.interpretations.tests.list().map((row) => row.value());
    const medicalImagistics = this.interpretations.imaging.list().map((row) => row.value());
    return {
      ...this.patient(about),
      ...fields,
      ...entry,
      phoneNumber: entry.isVideoMeeting ? phoneNumber : undefined,
      videoMeetingDetails: this.videoMeetingDetails(),
      isVirtualPractice: this.target.isPractice,
      preference: this.target.preference(),
      files,
      attachImage: fields.attachImage && files.length > 0,
      video,
      videoName: this.attachments.video()?.name,
      attachVideo: fields.attachVideo && !!video && this.attachments.takesVideo(),
      medicalTests,
      medicalTestsInterpretation:
        fields.medicalTestsInterpretation && medicalTests.length > 0 && takesTests(),
      medicalImagistics,
      medicalImagisticsInterpretation:
        fields.medicalImagisticsInterpretation && medicalImagistics.length > 0 && takesImaging(),
    };
  });

  readonly draftKey = openDraft(this.drafts, this.target);
  readonly order = new OpenOrder({
    asked: this.target.asked,
    lines: () => questionLines(this.question(), this.target.asked()),
    form: this.question,
    takesCredits: true,
    draftKey: this.draftKey,
    renew: () => this.renew(),
  });

  /** Nothing but interpretations is asked for, and there is nothing to interpret. */
  readonly lacksInterpretation = computed(
    () => this.target.doctorId() === 'interpret-medical-test' && !this.interpretations.taken().length,
  );
  readonly areFilesReady = computed(
    () => this.attachments.areReady() && this.interpretations.taken().every((row) => row.isReady()),
  );

  private readonly typedCode = valueOf(this.order.reduction.code);
  private readonly draft = computed((): QuestionDraft => {
    const { files, video, medicalTests } = this.question();
    const { priority, extendedChars, ...fields } = this.fields();
    const { controls } = this.form;
    return {
      ...fields,
      priority: controls.priority.dirty ? priority : undefined,
      extendedChars: controls.extendedChars.dirty ? extendedChars : undefined,
      begunAt: this.order.begunAt,
      files,
      video: video ?? undefined,
      medicalTests,
      medicalImagistics: this.interpretations.imaging.list().map((row) => row.draft()),
      lacksFiles: !this.areFilesReady(),
      promoCode: this.typedCode(),
    };
  });

  private readonly given = computed(() => givenOptions(this.target, this.fields().description.length), {
    equal: isEqual,
  });

  constructor() {
    this.restoreDraft();
    // What only a free feature has ticked goes with it.
    followRecord(this.form, this.given);
    keepDraft(
      () => this.draftKey,
      // While it is being sent, the draft rests; once it is sent, there is none.
      () => (this.order.isBusy() ? undefined : this.draft()),
    );
  }

  /** Everything that is needed is there. What isn't is told from now on. */
  isComplete(): boolean {
    const rows = this.interpretations.taken();
    rows.forEach(({ form }) => form.markAllAsTouched());
    return (
      this.form.valid &&
      !this.lacksInterpretation() &&
      !this.attachments.isImageTooLarge() &&
      !(this.attachments.isVideoTooLarge() && this.attachments.takesVideo()) &&
      rows.every((row) => this.interpretations.isComplete(row))
    );
  }

  /** The doctor can't be asked any more, but others can. */
  leaveToOthers(): void {
    passOn(this.drafts, this.target, this.draftKey, this.draft());
  }

  /** A follow-up has the patient and the title of the question before. */
  private patient({ nickname, age, gender, veterinary, ...about }: QuestionDraft['about']) {
    if (this.target.entry!.isFollowUp) {
      const { patientDetails, title = '' } = this.target.parent() ?? {};
      return { ...patientDetails, title, anonymous: false };
    }
    return {
      ...about,
      nickname: about.anonymous ? undefined : nickname.trim(),
      age: age ?? undefined,
      gender: gender ?? undefined,
      veterinary: this.target.isVeterinary() ? (veterinary as VeterinaryDetails) : undefined,
    };
  }

  private restoreDraft(): void {
    const draft = this.drafts.read<QuestionDraft>(this.draftKey);
    if (!draft) return;
    this.analytics.log('RestoreQuestionModalCache');
    const {
      files = [],
      video,
      medicalTests = [],
      medicalImagistics = [],
      promoCode = '',
      lacksFiles = false,
      ...fields
    } = draft;
    this.form.patchValue(fields);
    for (const name of ['priority', 'extendedChars'] as const) {
      // In a practice there is nothing to choose.
      if (fields[name] !== undefined && !this.target.isPractice) this.form.controls[name].markAsDirty();
    }
    this.order.reduction.code.setValue(promoCode);
    this.attachments.images.restore(files);
    this.attachments.videos.restore(video ? [video] : []);
    for (const { files: reports, ...entry } of medicalTests) {
      const row = this.interpretations.tests.add();
      row.form.patchValue(entry);
      row.reports.restore(reports);
    }
    for (const { files: reports, archive, lacksLinkInfo, ...entry } of medicalImagistics) {
      const row = this.interpretations.imaging.add();
      row.form.patchValue({ ...entry, medicalImagisticSubtype: entry.medicalImagisticSubtype ?? [] });
      row.reports.restore(reports);
      row.archives.restore(archive);
      if (lacksLinkInfo) row.askForLinkInfo();
    }
    void this.hasAllFiles().then((hasAll) => {
      // What was sent after all has taken its files along.
      if ((lacksFiles || !hasAll) && !this.order.sent()) this.tellMissingFiles();
    });
  }

  /** Asks for what may have changed since it was read, and doesn't come by itself. */
  private async renew(): Promise<void> {
    const [hasAll] = await Promise.all([
      this.hasAllFiles(),
      this.target.entry!.isFollowUp && this.target.conversationsExpire.ask(),
    ]);
    if (hasAll || this.order.sent()) return;
    this.tellMissingFiles();
    throw new PlatformError(FILES_LOST);
  }

  /** Uploads don't wait for ever, and another tab may have sent them: those that are gone are taken out. */
  private async hasAllFiles(): Promise<boolean> {
    const { images, videos } = this.attachments;
    const { tests, imaging } = this.interpretations;
    const uploads = [
      images,
      videos,
      ...tests.list().map(({ reports }) => reports),
      ...imaging.list().flatMap(({ reports, archives }) => [reports, archives]),
    ];
    const checks = await Promise.all(uploads.map((files) => files.removeLost()));
    return checks.every(Boolean);
  }
}
