/*
 * Holds the images and the video attached to a question and tells whether they are uploaded and
 * small enough. Both lists use the same temporary folder but have their own size limits. The video
 * counts only while `takesVideo` is true, so one left in the list can't hold up a question that
 * takes no video.
 */
import { computed, inject, Injectable } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { liveRecord } from '@app/data/collection';
import { FeatureFlags } from '@app/data/collections';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { AcceptedFiles, hasType, MEGABYTE } from '@app/services/uploads/file-checks';
import { fileUploads } from '@app/services/uploads/file-uploads';
import { FlagTypes } from '@model/tables/feature-flags';
import { MAX_ATTACHMENT_SIZE_MB, VIDEO_MAX_ATTACHMENT_SIZE_MB } from '@model/tables/question-kinds';
import { WizardContext } from './wizard-context';

export const FILE_LIMIT = MAX_ATTACHMENT_SIZE_MB * MEGABYTE;

const images: AcceptedFiles = {
  isAccepted: hasType('image/png', 'image/jpeg'),
  supported: 'imagini de tipul PNG sau JPEG',
  kind: 'file',
};
const imagesAndDocuments: AcceptedFiles = {
  ...images,
  isAccepted: hasType('image/png', 'image/jpeg', 'application/pdf'),
};
const videos: AcceptedFiles = {
  isAccepted: hasType('video/mp4', 'video/quicktime'),
  supported: 'vidoclipuri de tipul MP4 sau MOV',
  refusal: 'Ați atașat un videoclip de tipul',
  namesWholeType: true,
  largest: Infinity,
};

/**
 * Call it in an injection context, since it uses `inject`. The function it returns reads the user
 * id at each call, so the folder follows a change of account.
 */
export function temporaryFolder(): () => string {
  const { userId } = inject(Accounts);
  return () => `temp/${userId()}`;
}

@Injectable()
export class QuestionAttachments {
  private readonly analytics = inject(AnalyticsService);
  private readonly context = inject(WizardContext);

  readonly folder = temporaryFolder();
  readonly images = fileUploads({ folder: this.folder, limit: FILE_LIMIT });
  readonly videos = fileUploads({
    folder: this.folder,
    // The extension is the second half of the MIME type: `video/mp4` gives `.mp4`, and
    // `video/quicktime` gives `.quicktime`.
    nameOf: (id, { type }) => `${id}.${type.split('/').at(-1)}`,
    limit: VIDEO_MAX_ATTACHMENT_SIZE_MB * MEGABYTE,
  });
  /**
   * Exposes just the first video, or undefined if there is none.
   */
  readonly video = computed(() => this.videos.items()[0]);
  private readonly videoFlag = liveRecord(FeatureFlags, ({ label }) => label === FlagTypes.VIDEO_FILES.label);
  /**
   * Without a flag record the answer is false, so video stays off until the flag is there, is
   * active and lists the doctor's specialty.
   */
  readonly takesVideo = computed(() => {
    const { isPractice, entry, specialty } = this.context;
    const { active, categories } = this.videoFlag() ?? {};
    // `isPractice` comes first so that a practice never reads `entry`.
    if (isPractice || entry!.isVideoMeeting || entry!.isFreeClarification) return false;
    return !!active && !!categories?.includes(specialty() ?? '');
  });
  readonly areReady = computed(
    () => this.images.areReady() && (this.videos.areReady() || !this.takesVideo()),
  );

  readonly isAnyTooLarge = computed(
    () => this.images.isTooLarge() || (this.videos.isTooLarge() && this.takesVideo()),
  );

  /**
   * The accepted types are chosen anew for each file, because PDF is allowed only while the
   * context takes documents. A file that `add` turns down isn't tracked.
   */
  async addImage(file: File): Promise<void> {
    const accepted = this.context.takesDocuments() ? imagesAndDocuments : images;
    if (!(await this.images.add(file, accepted))) return;
    this.analytics.segmentTrack('AddImage', { image: this.images.items().length });
  }

  /**
   * Call it after the removal: taking out the first of three images logs image 1 and newSize 2.
   */
  trackRemovedImage(at: number): void {
    this.analytics.log(
      'RemoveImage',
      analyticsAction`{ image: ${at + 1}, newSize: ${this.images.items().length} }`,
    );
  }

  /**
   * Tracks the file before it is checked, so refused videos are tracked too, unlike refused
   * images.
   */
  async addVideo(file: File): Promise<void> {
    this.analytics.segmentTrack('Video Upload', { type: file.type, size: file.size });
    await this.videos.add(file, videos);
  }
}
