/*
 * Lets a testimonial be turned into a picture, and then shown, shared, downloaded or deleted.
 * Without a picture the template offers the button that generates one; with a picture it shows the
 * image and its actions, of which sharing and downloading appear for doctors only. `shown` decides
 * between the two states: it follows the `image` input, but a freshly generated file name is
 * written to it at once. Sharing and downloading both send a message to the staff first.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { IconButton } from '@app/kit/icon-button';
import { Toasts } from '@app/kit/toast/toasts';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { absoluteUrl } from '@model/deployment';
import { testimonialPicture } from './testimonial-picture';

/** Creates, shows and deletes a picture with a patient's praise, which doctors can share. */
@Component({
  selector: 'testimonial-image',
  template: `
    @if (shown(); as image) {
      <img
        alt="Testimonialul ca imagine"
        loading="lazy"
        width="1080"
        height="1080"
        [src]="picture.addressOf(image)"
      />
      @if (isDoctor()) {
        <p class="muted">Distribuie imaginea cu tesimonialul pe rețele sociale (Instagram, Facebook, etc)</p>
      }
      <div class="buttons">
        @if (isDoctor() && webShareSupport) {
          <button type="button" class="ui primary button" (click)="shareFeedbackImage()">
            <i class="share alternate icon" aria-hidden="true"></i> Distribuie
          </button>
        }
        @if (isDoctor()) {
          <a
            systemBrowser
            class="ui primary button"
            [class.basic]="webShareSupport"
            [href]="address()"
            [download]="image"
            (click)="report('DOWNLOAD')"
          >
            <i class="download icon" aria-hidden="true"></i> Descarcă
          </a>
        }
        <button
          iconButton="trash"
          aria-label="Șterge imaginea"
          [busy]="picture.remove"
          (click)="picture.remove()"
        ></button>
      </div>
    } @else {
      <button
        type="button"
        class="ui fluid primary button"
        [disabled]="picture.generate.isBusy()"
        (click)="picture.generate()"
      >
        <i class="image icon" aria-hidden="true"></i>
        {{ picture.generate.isBusy() ? 'Se generează ...' : 'Generează imagine' }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 0.75rem;
      padding-top: 1rem;
      border-top: 1px solid var(--line);
    }
    img {
      width: 20rem;
      height: auto;
      border: 1px solid var(--line);
      border-radius: var(--radius);
    }
    p {
      margin: 0;
    }
    .buttons {
      display: flex;
      flex-wrap: wrap;
      gap: 0.5rem;
    }
    .buttons > .button {
      flex: 1 0 40%;
    }
  `,
  imports: [IconButton, BusyDirective, SystemBrowserDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TestimonialImage {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);

  readonly questionId = input.required<string>();
  /** The file name of the picture, if any. */
  readonly image = input.required<string | undefined>();
  /** Set as soon as a new picture exists, without waiting for `image` to change. */
  protected readonly shown = linkedSignal(this.image);
  /**
   * The testimonial's wording, quoted in the message to the staff; it isn't drawn by this
   * component.
   */
  readonly text = input.required<string>();
  /** Describes in Romanian where the picture is shown, for a message to the platform's staff. */
  readonly origin = input('');

  /**
   * The callback covers generation alone. After a deletion `shown` keeps its value until the
   * `image` input changes, so the parent's data must drop the file name for the picture to go
   * away.
   */
  protected readonly picture = testimonialPicture(this.questionId, (image) => this.shown.set(image));
  protected readonly isDoctor = computed(() => this.accounts.role() === 'doctor');
  /**
   * Browsers without the Web Share API get no share button, and the download button then takes the
   * primary look.
   */
  protected readonly webShareSupport = 'share' in navigator;
  /**
   * The address for downloading and for fetching the file to share. The `img` element uses a
   * different one, from `picture.addressOf`.
   */
  protected readonly address = computed(() =>
    absoluteUrl(`testimonial/${this.questionId()}/${this.shown()}`),
  );

  /**
   * Fetches the picture, wraps it in a file and hands it to the device's share dialog. Failures
   * end in the `catch` below, so the click handler's promise doesn't reject because of them.
   */
  protected async shareFeedbackImage(): Promise<void> {
    // Reported before the attempt, so the message tells of an intention and is sent even if the
    // user then closes the dialog.
    this.report('SHARE');
    // The share button exists only while `shown` has a value, which is why it can be asserted
    // here. Reading it before the first `await` keeps the file name steady if the signal changes
    // during the download.
    const image = this.shown()!;
    try {
      const response = await fetch(this.address());
      // `fetch` resolves even for a status such as 404; without this check the error page's body
      // would be shared as a PNG.
      if (!response.ok) throw new Error(`The picture can't be had: ${response.status}`);
      const files = [new File([await response.blob()], image, { type: 'image/png' })];
      await navigator.share({ title: 'Testimonial', files });
    } catch (error) {
      console.warn('Error sharing image:', error);
      // Closing the share dialog rejects with an `AbortError`. That is the user's own choice, so
      // it is logged but shows no error message.
      const isCalledOff = (error as Error).name === 'AbortError';
      if (!isCalledOff) this.toasts.error('Imaginea nu a putut fi distribuită. Te rugăm să încerci din nou.');
    }
  }

  /** Notifies the platform's staff that the doctor wants to share or download the picture. */
  protected report(way: 'SHARE' | 'DOWNLOAD'): void {
    const { _id, doctorProfile } = this.accounts.user() ?? {};
    const doctor = `${doctorProfile?.firstName} ${doctorProfile?.lastName} (${_id})`;
    // The result is not awaited, so sharing or downloading goes on without waiting for the
    // message. The triple backticks are part of the text and mark it as a preformatted block.
    void this.connection.call(
      'logSlackMessage',
      `\`\`\`Doctorul ${doctor} intenționează să distribuie (${way}) testimonialul+codul ca imagine ${this.origin()}: "${this.text()}"\`\`\``,
      'doctor-invite-code',
    );
  }
}
