import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import type { CallPermission } from '@app/services/video-call-permissions.service';
import { AWS_CLOUDFRONT_BASE_URL, getHostname } from '@model/deployment';

const pictures = {
  prompt: { web: 'chrome_ask_permissions', phone: 'android_ask_permissions' },
  denied: { web: 'chrome_denied_permissions', phone: 'android_ask_permissions' },
};

/** Tells what a video call needs, and how to allow it. */
@Component({
  selector: 'video-meeting-permissions',
  template: `
    <div class="ui error message">
      <h2 class="header">{{ 'Access permisiuni' | i18n }}</h2>
      <p>
        {{
          'Pentru a vă putea alătura unei consultații video, trebuie să acordați permisiunea aplicației de a folosi microfonul și camera video.'
            | i18n
        }}
      </p>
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
      <button type="button" class="ui fluid primary button" (click)="reloadPage()">
        {{ 'Reîncarcă pagina cu noile permisiuni' | i18n }}
      </button>
    </div>
  `,
  styles: `
    img {
      display: block;
      height: auto;
      margin: 0 auto 1rem;
      border-radius: var(--radius);
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VideoMeetingPermissionsComponent {
  readonly permissionsState = input<CallPermission>();

  protected readonly siteHost = getHostname();

  protected readonly permissionsImageURL = computed(() => {
    const state = this.permissionsState();
    if (state !== 'prompt' && state !== 'denied') return undefined;
    const picture = pictures[state][window.cordova ? 'phone' : 'web'];
    return `${AWS_CLOUDFRONT_BASE_URL}/filters:format(webp)/util/${picture}.png`;
  });

  protected reloadPage(): void {
    location.reload();
  }
}
