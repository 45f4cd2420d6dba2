/*
 * Shows the video attached to a question, or nothing if there is none. The address and the
 * download name are both derived from the question and handed to the player, which decides between
 * playing the video and offering the download.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import type { Question } from '@model/records/question';
import { savedAs } from '@model/rules/file-types';
import { mediaUrl } from './question-media';
import { VideoPlayer } from './video-player';

@Component({
  selector: 'attached-video',
  host: { class: 'attachments' },
  template: `
    @if (address(); as address) {
      <h3>{{ 'Videoclip atașat' | i18n }}</h3>
      <video-player [address]="address" [fileName]="fileName()" />
    }
  `,
  imports: [TranslatePipe, VideoPlayer],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AttachedVideoComponent {
  private readonly translate = inject(TranslateService);

  readonly question = input<Question | null>();
  protected readonly fileName = computed(() =>
    savedAs(this.translate.instant('videoclip'), this.question()?.video?.type),
  );

  /** The videos of a copied question are in the folder of the original question. */
  protected readonly address = computed(() => {
    // The empty object lets a missing question be destructured; `video` is then undefined, and so
    // is the address. Video "v.mp4" of question "q" gives an address ending in
    // "media/questions/q/v.mp4#t=0.1".
    const { _id, type, video } = this.question() ?? {};
    // Start at 0.1 s, because the first frame is often black.
    return video && `${mediaUrl(type?.duplicateQuestionId || _id!, video.uuid)}#t=0.1`;
  });
}
