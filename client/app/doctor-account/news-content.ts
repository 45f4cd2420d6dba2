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

/** Shows the HTML text of a news item, which can contain a form about the doctor's LinkedIn profile. */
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
      /* Prevents CSS classes in the news text from placing content over the rest of the page. */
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

  /** The text and, if it contains the LinkedIn form, the labels of the form's buttons. */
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
    // Put the LinkedIn form into the news text again whenever the text changes.
    afterRenderEffect(() => {
      this.parts();
      const consent = this.consent()?.nativeElement;
      const placeholder = this.text().nativeElement.querySelector('.linkedin-consent');
      if (consent) placeholder?.replaceChildren(consent);
    });
  }
}
