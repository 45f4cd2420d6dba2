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

/** The HTML text of a news item. A form replaces its elements with the class `linkedin-consent`. */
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
      /* Clips the text, whose classes could otherwise place it over the rest of the page. */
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

  /** The text with an empty placeholder for the form, and the labels of the form's buttons. */
  protected readonly parts = computed(() => {
    const content = this.content() ?? '';
    // A parsed document runs no scripts and loads no pictures.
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
    // Each new version of the text has a new placeholder.
    afterRenderEffect(() => {
      this.parts();
      const consent = this.consent()?.nativeElement;
      const placeholder = this.text().nativeElement.querySelector('.linkedin-consent');
      if (consent) placeholder?.replaceChildren(consent);
    });
  }
}
