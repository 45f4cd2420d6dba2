import { Directive } from '@angular/core';

/** In the phone app, the link opens in the phone's own browser or viewer. */
@Directive({ selector: 'a[systemBrowser]', host: { '(click)': 'open($event)' } })
export class SystemBrowserDirective {
  protected open(event: Event): void {
    if (!window.cordova) return;
    event.preventDefault();
    window.open(
      (event.currentTarget as HTMLAnchorElement).href,
      '_system',
      'location=yes,enableViewportScale=yes',
    );
  }
}
