import { computed, inject, Injectable, linkedSignal, signal, untracked } from '@angular/core';
import { followRecord, formValue } from '@app/kit/form/form-value';
import { OpenOrder } from '@app/payment/open-order';
import { Drafts } from '@app/services/drafts';
import { missingFilesNotice } from '@app/services/uploads/missing-files';
import type { VeterinaryDetails } from '@model/records/question';
import type { VideoMeetingDetails } from '@model/records/video-meeting';
import { isEqual } from '@model/ddp/ejson';
import { PlatformError } from '@model/ddp/messages';
import { questionLines } from '@model/rules/price-lines';
import { QuestionAttachments } from './question-attachments';
import { openDraft } from './question-draft';
import { givenOptions, QuestionFields, questionFields } from './question-fields';
import { QuestionInterpretations } from './question-interpretations';
import { WizardContext } from './wizard-context';

/** Why an order stops whose files are gone: the patient has to attach them once more, or do without. */
export const FILES_LOST = 'Files lost';

export const attachOptions = ['attachImage', 'attachVideo'] as const;
const contentOptions = [
  ...attachOptions,
  'medicalTestsInterpretation',
  'medicalImagisticsInterpretation',
] as const;

/** Everything that the patient has put together so far, and what it costs. */
@Injectable()
export class WizardStore {
  private readonly attachments = inject(QuestionAttachments);
  private readonly interpretations = inject(QuestionInterpretations);
  private readonly target = inject(WizardContext);
  private readonly tellMissingFiles = missingFilesNotice();

  readonly form = questionFields();
  readonly fields = formValue(this.form);
  /** The description was touched: with that the instructions open, and from then on they are the reader's. */
  readonly isWriting = signal(false);
  readonly showsInstructions = linkedSignal(this.isWriting);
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
    // A clarification has a row for all that could be sent anew, wanted or not.
    const imaging = fields.medicalImagisticsInterpretation ? this.interpretations.imaging.list() : [];
    const medicalImagistics = imaging.map((row) => row.value());
    return {
      ...this.patient(about),
      ...fields,
      ...entry,
      phoneNumber: entry.isVideoMeeting ? phoneNumber : undefined,
      videoMeetingDetails: this.videoMeetingDetails(),
      isVirtualPractice: this.target.isPractice,
      preference: this.target.preference() ?? null,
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

  readonly draftKey = openDraft(inject(Drafts), this.target);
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
    () => this.target.interpretsOnly() && !this.interpretations.taken().length,
  );
  readonly areFilesReady = computed(
    () => this.attachments.areReady() && this.interpretations.taken().every((row) => row.isReady()),
  );

  private readonly given = computed(() => givenOptions(this.target, this.fields().description), {
    equal: isEqual,
  });

  constructor() {
    // What only a free feature has ticked goes with it.
    followRecord(this.form, this.given);
  }

  /** Everything that is needed is there. What isn't is told from now on. */
  isComplete(): boolean {
    const rows = this.interpretations.taken();
    rows.forEach(({ form }) => form.markAllAsTouched());
    return (
      this.form.valid &&
      !this.lacksInterpretation() &&
      !this.attachments.isAnyTooLarge() &&
      rows.every((row) => this.interpretations.isComplete(row))
    );
  }

  /** What was ticked and left without content is ticked no longer. */
  dropEmptyOptions(options: readonly (typeof contentOptions)[number][] = contentOptions): void {
    const question = untracked(this.question);
    options.filter((name) => !question[name]).forEach((name) => this.form.controls[name].setValue(false));
  }

  /** A follow-up has the patient and the title of the question before. */
  private patient({
    nickname,
    age,
    gender,
    veterinary,
    ...about
  }: ReturnType<QuestionFields['getRawValue']>['about']) {
    if (this.target.entry!.isFollowUp) {
      const { patientDetails, title = '' } = this.target.parent() ?? {};
      const about = { ...patientDetails, veterinary: patientDetails?.veterinary ?? null };
      return { ...about, age: this.target.age(), title, anonymous: false };
    }
    return {
      ...about,
      nickname: about.anonymous ? undefined : nickname.trim(),
      age: age ?? undefined,
      gender: gender ?? undefined,
      veterinary: this.target.isVeterinary() ? (veterinary as VeterinaryDetails) : null,
    };
  }

  /** Asks for what may have changed since it was read, and doesn't come by itself. */
  private async renew(): Promise<void> {
    const [hasAll] = await Promise.all([
      this.hasAllFiles(),
      this.target.entry!.isFollowUp && this.target.conversationsExpire.reload(),
    ]);
    if (hasAll || this.order.sent()) return;
    this.tellMissingFiles();
    throw new PlatformError(FILES_LOST);
  }

  /** Uploads don't wait for ever, and another tab may have sent them: those that are gone are taken out. */
  async hasAllFiles(): Promise<boolean> {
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
