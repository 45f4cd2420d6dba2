import { booleanAttribute, ChangeDetectionStrategy, Component, input, resource } from '@angular/core';
import { Loader } from '@app/kit/loader';
import { hasComeNear } from '@app/kit/near-screen';
import { PdfPageComponent } from './pdf-page';

/**
 * A PDF document, its pages one under the other. It is read once it comes near the screen. What is put inside shows
 * when it can't be read.
 */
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
      // The reader is large: it comes with the first document.
      const { readPdf } = await import('./read-pdf');
      abortSignal.throwIfAborted();
      return readPdf(address, abortSignal, this.firstPageOnly() ? 1 : undefined);
    },
  });
}
