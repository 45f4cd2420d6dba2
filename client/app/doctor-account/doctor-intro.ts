/*
 * Shows a preview picture as a button and replaces it with the video player on a click. The signal
 * isPlaying decides which of the two exists in the page, so the player's address isn't requested
 * before it turns true.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { BackBar } from '@app/kit/back-bar';
import { publicSettings, publicSiteUrl } from '@model/deployment';

/** A video that introduces doctors to the platform. Contacts the video site only after a click. */
@Component({
  selector: 'doctor-intro',
  template: `
    <back-bar link="/profile/overview" title="Info" />
    <div class="ui text container">
      <section class="ui segment">
        <h2>Informații pentru doctori</h2>
        @if (isPlaying()) {
          <iframe
            title="Informații pentru doctori"
            allow="autoplay; fullscreen; picture-in-picture"
            allowfullscreen
            [src]="player"
          ></iframe>
        } @else {
          <button
            type="button"
            class="plain-button"
            aria-label="Pornește videoclipul"
            (click)="isPlaying.set(true)"
          >
            <img src="assets/kv-intro.png" alt="" />
            <i class="play icon" aria-hidden="true"></i>
          </button>
        }
      </section>
    </div>
  `,
  styles: `
    h2 {
      margin-top: 0;
      text-align: center;
    }
    iframe,
    .plain-button,
    img {
      display: block;
      width: 100%;
      aspect-ratio: 16 / 9;
      border: 0;
      border-radius: var(--radius);
      object-fit: cover;
    }
    .plain-button {
      position: relative;
    }
    .icon {
      position: absolute;
      inset: 0;
      display: grid;
      place-content: center;
      width: 4.5rem;
      height: 4.5rem;
      margin: auto;
      padding-left: 0.3rem;
      border-radius: 50%;
      background: var(--primary);
      color: #fff;
      font-size: 1.75rem;
    }
  `,
  imports: [BackBar],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorIntroComponent {
  private readonly sanitizer = inject(DomSanitizer);

  /**
   * Nothing sets it back to false, so the player stays until the doctor leaves the screen.
   */
  protected readonly isPlaying = signal(false);
  /**
   * Angular refuses a plain string as an iframe's source, hence the explicit bypass. Since Angular
   * no longer checks the address, it must come from the deployment settings and not from user
   * input. Keep the result in a field: a new object on each change detection would set the source
   * again and restart the video.
   */
  protected readonly player = this.sanitizer.bypassSecurityTrustResourceUrl(
    publicSettings.doctorsIntroVideoUrl ?? publicSiteUrl('prezentare-doctori'),
  );
}
