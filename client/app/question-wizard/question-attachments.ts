import { computed, inject, Injectable } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { AnalyticsService } from '@app/services/analytics.service';
import { AcceptedFiles, fileCheck, hasType, MEGABYTE } from '@app/services/uploads/file-checks';
import { fileUploads, UploadPlace } from '@app/services/uploads/file-uploads';
import { VIDEO_MAX_ATTACHMENT_SIZE_MB } from '@model/tables/question-kinds';
import { WizardTarget } from './wizard-target';

const images: AcceptedFiles = {
  isAccepted: hasType('image/png', 'image/jpeg'),
  supported: 'imagini de tipul PNG sau JPEG',
  kind: 'file',
};
/** On a practice page. */
const imagesAndDocuments: AcceptedFiles = {
  isAccepted: hasType('image/png', 'image/jpeg', 'application/pdf'),
  supported: 'fișiere de tipul PNG, JPEG sau PDF',
  kind: 'file',
};
const videos: AcceptedFiles = {
  isAccepted: hasType('video/mp4', 'video/quicktime'),
  supported: 'vidoclipuri de tipul MP4 sau MOV',
  refusal: 'Ați atașat un videoclip de tipul',
  largest: VIDEO_MAX_ATTACHMENT_SIZE_MB * MEGABYTE - 1,
  largestName: `${VIDEO_MAX_ATTACHMENT_SIZE_MB}MB`,
  kind: 'video',
};

/** Where files wait until the question that they belong to exists. */
export function temporaryFolder(): () => string {
  const { userId } = inject(Accounts);
  return () => `temp/${userId()}`;
}

export const pdfEnding = (id: string, { type }: File): string =>
  type === 'application/pdf' ? `${id}.pdf` : id;

/** The pictures and the video that go with the question. */
@Injectable()
export class QuestionAttachments {
  private readonly analytics = inject(AnalyticsService);
  private readonly target = inject(WizardTarget);
  private readonly isFit = fileCheck();

  readonly folder = temporaryFolder();
  readonly images = fileUploads({ folder: this.folder });
  readonly videos = fileUploads({
    folder: this.folder,
    nameOf: (id, { type }) => `${id}.${type.split('/').at(-1)}`,
  } satisfies UploadPlace);
  readonly video = computed(() => this.videos.items()[0]);
  readonly areReady = computed(() => this.images.areReady() && this.videos.areReady());

  async addImage(file: File): Promise<void> {
    if (!(await this.isFit(file, this.target.isPractice ? imagesAndDocuments : images))) return;
    if (!(await this.images.add(file))) return;
    this.analytics.segmentTrack('AddImage', { image: this.images.items().length });
  }

  tellRemovedImage(at: number): void {
    this.analytics.log('RemoveImage', `{ image: ${at + 1}, newSize: ${this.images.items().length} }`);
  }

  removeImages(): void {
    this.images.items().forEach(({ uuid }) => this.images.remove(uuid));
  }

  async addVideo(file: File): Promise<void> {
    this.analytics.segmentTrack('Video Upload', { type: file.type, size: file.size });
    if (await this.isFit(file, videos)) await this.videos.add(file);
  }

  removeVideo(): void {
    this.videos.items().forEach(({ uuid }) => this.videos.remove(uuid));
  }
}
