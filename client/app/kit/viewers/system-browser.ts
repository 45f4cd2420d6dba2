import { Directive, ElementRef, inject } from '@angular/core';

/** In the phone app, the phone's own browser or viewer opens the link; elsewhere it stays a plain link. */
@Directive({ selector: 'a[systemBrowser]', host: { '(click)': 'open($event)' } })
export class SystemBrowserDirective {
  private readonly link = inject<ElementRef<HTMLAnchorElement>>(ElementRef).nativeElement;

  protected open(event: Event): void {
    if (!window.cordova) return;
    event.preventDefault();
    window.open(this.link.href, '_system', 'location=yes,enableViewportScale=yes');
  }
}
