import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { followRecord, formValue } from '@app/kit/form/form-value';
import { OpenOrder } from '@app/payment/open-order';
import { Drafts } from '@app/services/drafts';
import type { FileUploads } from '@app/services/uploads/file-uploads';
import { missingFilesNotice } from '@app/services/uploads/missing-files';
import type { VeterinaryDetails } from '@model/records/question';
import type { VideoMeetingDetails } from '@model/records/video-meeting';
import { isEqual } from '@model/ddp/ejson';
import { PlatformError } from '@model/ddp/messages';
import { questionLines } from '@model/rules/price-lines';
import { QuestionAttachments } from './question-attachments';
import { CutOffText, openDraft } from './question-draft';
import { givenOptions, QuestionFields, questionFields } from './question-fields';
import { QuestionInterpretations } from './question-interpretations';
import { WizardContext } from './wizard-context';

/** The error code for uploaded files that no longer exist on the server. */
export const FILES_LOST = 'Files lost';

export const attachOptions = ['attachImage', 'attachVideo'] as const;
const contentOptions = [
  ...attachOptions,
  'medicalTestsInterpretation',
  'medicalImagisticsInterpretation',
] as const;

@Injectable()
export class WizardStore {
  private readonly attachments = inject(QuestionAttachments);
  private readonly interpretations = inject(QuestionInterpretations);
  private readonly context = inject(WizardContext);
  private readonly showMissingFilesNotice = missingFilesNotice();

  readonly form = questionFields();
  readonly fields = formValue(this.form);
  /** True once the patient has focused the description. */
  readonly isWriting = signal(false);
  readonly isChecklistOpen = linkedSignal(this.isWriting);
  readonly cutOff = signal<CutOffText>({ text: '', before: '', after: '' });
  /** The day or time chosen for a video meeting. */
  readonly videoMeetingDetails = signal<VideoMeetingDetails | null>(null);

  readonly question = computed(() => {
    const { about, phoneNumber, ...fields } = this.fields();
    const entry = this.context.entry!;
    const { takesTests, takesImaging } = this.interpretations;
    const files = [...this.attachments.images.files()];
    const video = this.attachments.videos.files()[0] ?? null;
    const medicalTests = this.interpretations.tests.list().map((row) => row.value());
    const imaging = fields.medicalImagisticsInterpretation ? this.interpretations.imaging.list() : [];
    const medicalImagistics = imaging.map((row) => row.value());
    return {
      ...this.patient(about),
      ...fields,
      ...entry,
      phoneNumber: entry.isVideoMeeting ? phoneNumber : undefined,
      videoMeetingDetails: this.videoMeetingDetails(),
      isVirtualPractice: this.context.isPractice,
      preference: this.context.preference() ?? null,
      files,
      attachImage: fields.attachImage && files.length > 0,
      video,
      videoName: this.attachments.video()?.name ?? '',
      attachmentSize: this.attachments.images.size(),
      videoSize: this.attachments.videos.size(),
      attachVideo: fields.attachVideo && !!video && this.attachments.takesVideo(),
      medicalTests,
      medicalTestsInterpretation:
        fields.medicalTestsInterpretation && medicalTests.length > 0 && takesTests(),
      medicalImagistics,
      medicalImagisticsInterpretation:
        fields.medicalImagisticsInterpretation && medicalImagistics.length > 0 && takesImaging(),
    };
  });

  readonly draftKey = openDraft(inject(Drafts), this.context);
  readonly order = new OpenOrder({
    pricing: this.context.pricing,
    lines: () => questionLines(this.question(), this.context.pricing()),
    form: this.question,
    takesCredits: true,
    draftKey: this.draftKey,
    renew: () => this.renew(),
  });

  /**
   * True if the patient asks only for an interpretation, or wants to send medical images again, but has added nothing to
   * interpret.
   */
  readonly lacksInterpretation = computed(() => {
    const sendsAgain =
      this.interpretations.resendableImaging().length > 0 && this.fields().medicalImagisticsInterpretation;
    return (this.context.interpretsOnly() || sendsAgain) && !this.interpretations.taken().length;
  });
  readonly areFilesReady = computed(
    () => this.attachments.areReady() && this.interpretations.taken().every((row) => row.isReady()),
  );

  private readonly given = computed(
    () => {
      const { description, extendedChars } = this.fields();
      // A long text turns on the paid option "extra characters" only if it was restored from a draft. During typing,
      // phone keyboards may exceed the limit until a word is complete.
      const mayNeedExtra = extendedChars || this.form.controls.description.pristine;
      return givenOptions(this.context, mayNeedExtra ? description : '');
    },
    { equal: isEqual },
  );

  constructor() {
    // Update the preselected options, except those that the patient has changed.
    followRecord(this.form, this.given);
  }

  /** Returns true if the question is complete, even while files are still uploading. */
  isComplete(): boolean {
    const { imaging, taken } = this.interpretations;
    const rows = taken();
    (this.lacksInterpretation() ? imaging.list() : rows).forEach(({ form }) => form.markAllAsTouched());
    return (
      this.form.valid &&
      !this.lacksInterpretation() &&
      !this.attachments.isAnyTooLarge() &&
      rows.every((row) => this.interpretations.isComplete(row))
    );
  }

  deselectEmptyOptions(options: readonly (typeof contentOptions)[number][] = contentOptions): void {
    const question = this.question();
    options.filter((name) => !question[name]).forEach((name) => this.form.controls[name].setValue(false));
  }

  /** Follow-ups take the title and the patient's details from the previous question. */
  private patient({
    nickname,
    age,
    gender,
    veterinary,
    ...about
  }: ReturnType<QuestionFields['getRawValue']>['about']) {
    if (this.context.entry!.isFollowUp) {
      const { patientDetails, title = '' } = this.context.parent() ?? {};
      const about = { ...patientDetails, veterinary: patientDetails?.veterinary ?? null };
      return { ...about, age: this.context.age(), title, anonymous: false };
    }
    return {
      ...about,
      nickname: about.anonymous ? undefined : nickname.trim(),
      age: age ?? undefined,
      gender: gender ?? undefined,
      veterinary: this.context.isVeterinary() ? (veterinary as VeterinaryDetails) : null,
    };
  }

  private async renew(): Promise<void> {
    const [hasAll] = await Promise.all([
      this.hasAllFiles(),
      this.context.entry!.isFollowUp && this.context.conversationsExpire.reload(),
    ]);
    if (hasAll || this.order.sender.sent()) return;
    this.showMissingFilesNotice();
    throw new PlatformError(FILES_LOST);
  }

  private uploads(): FileUploads[] {
    const { images, videos } = this.attachments;
    const { tests, imaging } = this.interpretations;
    return [
      images,
      videos,
      ...tests.list().map(({ reports }) => reports),
      ...imaging.list().flatMap(({ reports, archives }) => [reports, archives]),
    ];
  }

  hasFiles(): boolean {
    return this.uploads().some((files) => !files.isEmpty());
  }

  /**
   * Removes uploaded files that no longer exist on the server. Resolves with false if a file was removed. `onError`
   * works as in `findLost`.
   */
  async hasAllFiles(onError?: (error: unknown) => boolean): Promise<boolean> {
    const uploads = this.uploads();
    const lost = await Promise.all(uploads.map((files) => files.findLost(onError)));
    // If a check rejects, keep all files, so that the next attempt notices the missing ones again.
    uploads.forEach((files, at) => lost[at]!.forEach((uuid) => files.remove(uuid)));
    return !lost.flat().length;
  }
}
