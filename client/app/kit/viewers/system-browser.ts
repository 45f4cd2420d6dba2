import { Directive, ElementRef, inject } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { addressOutsideApp } from '@app/data/private-files';

/** In the phone app, the phone's own browser or viewer opens the link; elsewhere it stays a plain link. */
@Directive({ selector: 'a[systemBrowser]', host: { '(click)': 'open($event)' } })
export class SystemBrowserDirective {
  private readonly connection = inject(PlatformConnection);
  private readonly link = inject<ElementRef<HTMLAnchorElement>>(ElementRef).nativeElement;

  protected async open(event: Event): Promise<void> {
    if (!window.cordova) return;
    event.preventDefault();
    const address = await addressOutsideApp(this.link.href, this.connection);
    window.open(address, '_system', 'location=yes,enableViewportScale=yes');
  }
}
