import { booleanAttribute, ChangeDetectionStrategy, Component, input, resource } from '@angular/core';
import { Loader } from '@app/kit/loader';
import { PdfPageComponent } from './pdf-page';

/** A PDF document, its pages one under the other. What is put inside shows when it can't be read. */
@Component({
  selector: 'pdf-document',
  template: `
    @if (pages.hasValue()) {
      @for (page of pages.value(); track page) {
        <pdf-page [page]="page" />
      }
    } @else if (pages.isLoading()) {
      <div class="ui active loader"></div>
    } @else {
      <ng-content />
    }
  `,
  imports: [Loader, PdfPageComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PdfDocumentComponent {
  readonly address = input.required<string>();
  readonly firstPageOnly = input(false, { transform: booleanAttribute });

  protected readonly pages = resource({
    params: this.address,
    loader: async ({ params: address, abortSignal }) => {
      // The reader is large: it comes with the first document.
      const { readPdf } = await import('./read-pdf');
      abortSignal.throwIfAborted();
      return readPdf(address, abortSignal, this.firstPageOnly() ? 1 : undefined);
    },
  });
}
