import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  input,
  viewChild,
} from '@angular/core';
import { SafeHtmlPipe } from '@app/pipes/safe-html.pipe';
import { LinkedInConsent } from './linkedin-consent';

/**
 * A news item's text, HTML by administrators. An item may ask for a consent: two elements with the classes
 * "linkedin-consent yes" and "linkedin-consent no" in it stand for the answers, and a real form takes their place.
 */
@Component({
  selector: 'news-content',
  template: `
    <div #text [innerHTML]="parts().html | safeHtml"></div>
    @if (parts().request; as request) {
      <linkedin-consent #consent [yes]="request.yes" [no]="request.no" />
    }
  `,
  styles: `
    :host {
      display: block;
      overflow-wrap: anywhere;
      /* Whatever classes it uses, it stays in its place. */
      contain: paint;
    }
  `,
  imports: [SafeHtmlPipe, LinkedInConsent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NewsContent {
  readonly content = input<string>();

  private readonly text = viewChild.required<ElementRef<HTMLElement>>('text');
  private readonly consent = viewChild('consent', { read: ElementRef<HTMLElement> });

  /** The text without the answers, whose place an empty mark keeps, and what the answers read. */
  protected readonly parts = computed(() => {
    const content = this.content() ?? '';
    // Nothing runs or loads in a document that is only read.
    const { body } = new DOMParser().parseFromString(content, 'text/html');
    const [yes, no] = ['yes', 'no'].map((answer) => body.querySelector(`.linkedin-consent.${answer}`));
    if (!yes || !no) return { html: content };
    const request = { yes: yes.textContent, no: no.textContent };
    no.remove();
    yes.textContent = '';
    yes.className = 'linkedin-consent';
    return { html: body.innerHTML, request };
  });

  constructor() {
    // Each new version of the text has a new mark.
    afterRenderEffect(() => {
      this.parts();
      const consent = this.consent()?.nativeElement;
      const mark = this.text().nativeElement.querySelector('.linkedin-consent');
      if (consent) mark?.replaceChildren(consent);
    });
  }
}
