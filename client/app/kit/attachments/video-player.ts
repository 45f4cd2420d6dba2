/*
 * Plays a video, or replaces it with a warning and an optional download if the browser can't show
 * it. The choice rests on one signal, which starts from the address and is corrected by the events
 * of the `<video>` element. A new address starts the process again.
 */
import { ChangeDetectionStrategy, Component, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';

/**
 * When only the sound can be decoded, no error event comes, but `videoWidth` is 0 once the
 * metadata has loaded, so the width is checked as well. Switching to the warning removes the
 * `<video>` element, and with it the events that could switch back.
 */
@Component({
  selector: 'video-player',
  template: `
    @if (isPlayable()) {
      <video
        #video
        controls
        playsinline
        preload="auto"
        [src]="address()"
        (error)="isPlayable.set(false)"
        (loadedmetadata)="isPlayable.set(video.videoWidth > 0)"
      >
        {{ 'Browser-ul dumneavoastră nu suportă clipuri video.' | i18n }}
      </video>
    } @else {
      <p class="ui warning message">
        {{ 'Videoclipul nu poate fi redat în acest browser.' | i18n }}
      </p>
      @if (fileName(); as name) {
        <a systemBrowser class="ui button" [href]="address()" [download]="name">
          <i class="download icon" aria-hidden="true"></i>
          {{ 'Descarcă videoclipul' | i18n }}
        </a>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 0.5rem;
      justify-items: start;
    }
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
    .message,
    .button {
      margin: 0;
    }
  `,
  imports: [SystemBrowserDirective, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VideoPlayer {
  /**
   * An empty address shows the warning immediately.
   */
  readonly address = input.required<string>();
  /** If the browser can't play the video, a download is offered under this name. */
  readonly fileName = input<string>();

  /** False if the browser can't play the video, or plays only the sound. */
  protected readonly isPlayable = linkedSignal(() => !!this.address());
}
