import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { mediaUrl } from '@app/kit/attachments/question-media';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { PdfDocumentComponent } from '@app/kit/pdf/pdf-document';
import type { QuestionFile } from '@model/records/question';
import { ViewerActionsComponent } from './viewer-actions';
import { ZoomFrameDirective } from './zoom-frame';

const ZOOM_STEP = 0.25;

/** Shows one PDF document attached to a question. */
@Component({
  selector: 'pdf-view',
  templateUrl: './pdf-view.html',
  styles: `
    .unreadable {
      margin: 2rem;
      text-align: center;
    }
    .zoom-buttons {
      position: absolute;
      bottom: 1.5rem;
      left: 50%;
      translate: -50%;
    }
    .zoom-buttons > .button {
      margin: 0 0.25rem;
      box-shadow: var(--shadow);
    }
  `,
  imports: [TranslatePipe, PdfDocumentComponent, ViewerActionsComponent, ZoomFrameDirective, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PdfViewComponent {
  private readonly translate = inject(TranslateService);

  /** What a saved document is called, before its number; translated already. */
  readonly savedAs = input<string>();

  protected readonly fileViewModal = viewChild.required(KvModalComponent);
  protected readonly document = signal<{ number: number; address: string } | null>(null);
  protected readonly title = computed(
    () => `${this.translate.instant('Fișier')} ${this.document()?.number ?? ''}`,
  );
  /** Kept from one document to the next. */
  protected readonly zoomTo = signal(1);

  /** `fileNumber` counts from 1; the document is read from the given question's own folder. */
  open(fileNumber: number, file: QuestionFile, questionId: string): void {
    this.document.set({ number: fileNumber, address: mediaUrl(questionId, file.uuid) });
    this.fileViewModal().show({ allowMultiple: true });
  }

  protected zoomIn(): void {
    this.zoomTo.update((zoom) => zoom + ZOOM_STEP);
  }

  protected zoomOut(): void {
    this.zoomTo.update((zoom) => Math.max(zoom - ZOOM_STEP, 1));
  }
}
