/*
 * Explains why the call can't use the microphone or camera and offers ways to go on. The
 * permission state comes in from the parent and selects a text, a picture and a set of buttons.
 * One button may reload the page, while the others request the devices again and emit the
 * resulting state through `tried`. The component keeps no copy of that state, so the panel changes
 * only when the parent passes a new one.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BusyDirective } from '@app/kit/busy';
import { Toasts } from '@app/kit/toast/toasts';
import { userAction } from '@app/services/user-action';
import {
  CallDevices,
  CallPermission,
  VideoCallPermissionsService,
} from '@app/services/video-call-permissions.service';
import { AWS_CLOUDFRONT_BASE_URL, getHostname } from '@model/deployment';

/**
 * A state without an entry shows no picture. The phone app uses one picture for both states.
 */
const pictures: Partial<Record<CallPermission, { web: string; phone: string }>> = {
  prompt: { web: 'chrome_ask_permissions', phone: 'android_ask_permissions' },
  denied: { web: 'chrome_denied_permissions', phone: 'android_ask_permissions' },
};

/**
 * A state listed here replaces the general permission text, and its main button asks for the
 * devices again instead of reloading the page. The texts are also the keys that the `i18n` pipe
 * translates.
 */
const faults: Partial<Record<CallPermission, { title: string; text: string }>> = {
  missing: {
    title: 'Nu am găsit niciun microfon',
    text: 'Conectează un microfon sau niște căști și încearcă din nou, ori deschide conversația pe telefon.',
  },
  busy: {
    title: 'Camera sau microfonul sunt folosite de alt program',
    text: 'Închide celelalte aplicații și pagini cu apeluri video, apoi încearcă din nou.',
  },
};

/** Helps users whose microphone or camera can't be used in a video call. */
@Component({
  selector: 'video-meeting-permissions',
  template: `
    <div class="ui error message" role="alert">
      @if (fault(); as fault) {
        <h2 class="header">{{ fault.title | i18n }}</h2>
        <p>{{ fault.text | i18n }}</p>
      } @else {
        <h2 class="header">{{ 'Access permisiuni' | i18n }}</h2>
        <p>
          {{
            'Pentru a vă putea alătura unei consultații video, trebuie să acordați permisiunea aplicației de a folosi microfonul și camera video.'
              | i18n
          }}
        </p>
      }
      @switch (permissionsState()) {
        @case ('prompt') {
          <p>
            {{
              "Pentru a acorda permisiunile necesare, vă rugăm să apăsați butonul 'Allow' ca în poza de mai jos."
                | i18n
            }}
          </p>
        }
        @case ('denied') {
          <p>
            {{
              'Pentru a acorda permisiunile necesare, vă rugăm să mergeți la Setări (browser) -> Confidențialitate și Securitate -> Setări Site-uri ->'
                | i18n
            }}
            {{ siteHost }} {{ "și să alegeți 'Allow' ca în poza de mai jos." | i18n }}
          </p>
        }
      }
      @if (permissionsImageURL(); as address) {
        <img alt="" loading="lazy" width="480" height="320" [src]="address" />
      }
      @if (fault()) {
        <button type="button" class="ui fluid primary button" [busy]="askAgain" (click)="askAgain({})">
          {{ 'Încearcă din nou' | i18n }}
        </button>
      } @else {
        <button type="button" class="ui fluid primary button" (click)="reloadPage()">
          {{ 'Reîncarcă pagina cu noile permisiuni' | i18n }}
        </button>
      }
      @if (permissionsState() === 'missing') {
        <button type="button" class="ui fluid button" [busy]="askAgain" (click)="askAgain({ audio: false })">
          {{ 'Intră doar cu camera' | i18n }}
        </button>
      } @else {
        <button type="button" class="ui fluid button" [busy]="askAgain" (click)="askAgain({ video: false })">
          {{ 'Intră doar cu microfonul' | i18n }}
        </button>
      }
    </div>
  `,
  styles: `
    img {
      display: block;
      height: auto;
      margin: 0 auto 1rem;
      border-radius: var(--radius);
    }
    .button + .button {
      margin-top: 0.75rem;
    }
  `,
  imports: [BusyDirective, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VideoMeetingPermissionsComponent {
  private readonly permissions = inject(VideoCallPermissionsService);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);

  readonly permissionsState = input<CallPermission>();
  /** Emits the result after the page has asked for permission again. */
  readonly tried = output<CallPermission>();

  /**
   * While the input is still undefined, the lookup finds nothing, so the template falls back to
   * the general permission text.
   */
  protected readonly fault = computed(() => faults[this.permissionsState()!]);

  protected readonly siteHost = getHostname();

  /**
   * For example, 'denied' in a browser gives a path that ends in
   * `/util/chrome_denied_permissions.png`. For 'missing' the result is undefined, and the template
   * leaves out the image.
   */
  protected readonly permissionsImageURL = computed(() => {
    const picture = pictures[this.permissionsState()!]?.[window.cordova ? 'phone' : 'web'];
    return picture && `${AWS_CLOUDFRONT_BASE_URL}/filters:format(webp)/util/${picture}.png`;
  });

  /**
   * The argument names only the devices to leave out: `{}` changes nothing in the request, and `{
   * audio: false }` asks without the microphone. The buttons that ask again all bind this one
   * action to `busy`, so they reflect the same request.
   */
  protected readonly askAgain = userAction(async (wanted: Partial<CallDevices>) => {
    const state = await this.permissions.requestPermissions(wanted);
    // If the state was 'denied' before and still is, the panel looks the same after the attempt.
    // The message shows the user that asking for the microphone alone was refused too.
    if (wanted.video === false && (state === 'denied' || state === 'prompt'))
      this.toasts.error(this.translate.instant('Nici microfonul nu este permis.'));
    // Refusals are emitted as well: the call page stores any state it gets here, but opens the
    // call only for 'granted'.
    this.tried.emit(state);
  }, '');

  /**
   * After a reload the call page checks the permissions from the beginning, so it notices what the
   * user has changed in the browser's settings.
   */
  protected reloadPage(): void {
    location.reload();
  }
}
