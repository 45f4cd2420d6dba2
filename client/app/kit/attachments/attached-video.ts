import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import type { Question } from '@model/records/question';
import { mediaUrl } from './question-media';

/** Plays the video attached to a question, if there is one. */
@Component({
  selector: 'attached-video',
  host: { class: 'attachments' },
  template: `
    @if (address(); as address) {
      <h3>{{ 'Videoclip atașat' | i18n }}</h3>
      <video controls playsinline preload="auto" [src]="address">
        {{ 'Browser-ul dumneavoastră nu suportă clipuri video.' | i18n }}
      </video>
    }
  `,
  styles: `
    video {
      width: 300px;
      max-width: 100%;
      border-radius: var(--radius);
    }
    @media (max-width: 767px) {
      video {
        width: 100%;
      }
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AttachedVideoComponent {
  readonly question = input<Question | null>();

  /** A copied question's video stays in that question's folder, for follow-ups of the copy too. */
  protected readonly address = computed(() => {
    const { _id, type, video } = this.question() ?? {};
    // The start of the playback skips the first frame, which is often black.
    return video && `${mediaUrl(type?.duplicateQuestionId || _id!, video.uuid)}#t=0.1`;
  });
}
