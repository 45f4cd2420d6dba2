import { booleanAttribute, ChangeDetectionStrategy, Component, input, resource } from '@angular/core';
import { Loader } from '@app/kit/loader';
import { hasComeNear } from '@app/kit/near-screen';
import { PdfPageComponent } from './pdf-page';

/** Loads and shows a PDF document once it comes near the viewport. If loading fails, the element's content is shown. */
@Component({
  selector: 'pdf-document',
  template: `
    @if (pages.hasValue()) {
      @for (page of pages.value(); track page) {
        <pdf-page [page]="page" />
      }
    } @else if (pages.isLoading()) {
      <div class="ui active loader"></div>
    } @else if (isNear()) {
      <ng-content />
    }
  `,
  imports: [Loader, PdfPageComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PdfDocumentComponent {
  readonly address = input.required<string>();
  readonly firstPageOnly = input(false, { transform: booleanAttribute });

  protected readonly isNear = hasComeNear();
  protected readonly pages = resource({
    params: () => (this.isNear() ? this.address() : undefined),
    loader: async ({ params: address, abortSignal }) => {
      // The PDF library is large, so it is loaded with the first document.
      const { readPdf } = await import('./read-pdf');
      abortSignal.throwIfAborted();
      return readPdf(address, abortSignal, this.firstPageOnly() ? 1 : undefined);
    },
  });
}
