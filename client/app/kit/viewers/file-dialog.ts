/*
 * Shows one file at a time in a dialog, with its loading, error and zoom state in signals. A
 * parent calls `open` with the file; the kind and the download label are computed from its type.
 * The same instance serves one file after another, so `open` must reset what the previous file
 * left behind.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FilePicture } from '@app/kit/attachments/file-picture';
import { IconButton } from '@app/kit/icon-button';
import { Loader } from '@app/kit/loader';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { PdfDocumentComponent } from '@app/kit/pdf/pdf-document';
import { fileKind } from '@model/rules/file-types';
import { SystemBrowserDirective } from './system-browser';
import { ZoomFrameDirective } from './zoom-frame';

export interface ShownFile {
  /** Translated text. */
  title: string;
  address: string;
  fileName: string;
  /** MIME type. Missing in older records of pictures. */
  type?: string;
}

const ZOOM_STEP = 0.25;

@Component({
  selector: 'file-dialog',
  templateUrl: './file-dialog.html',
  styles: `
    .unreadable {
      margin: 2rem;
      text-align: center;
    }
    file-picture {
      margin: 2rem;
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
    .zoom-hint {
      display: none;
      margin-top: 0.5rem;
      color: var(--muted);
      text-align: center;
    }
    @media (max-width: 767px) {
      .zoom-hint {
        display: block;
      }
    }
  `,
  imports: [
    FilePicture,
    IconButton,
    TranslatePipe,
    Loader,
    PdfDocumentComponent,
    SystemBrowserDirective,
    ZoomFrameDirective,
    ...KV_MODAL,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FileDialog {
  readonly saveLabel = input<string>();
  readonly savesByKind = input(false, { transform: booleanAttribute });

  readonly picturesOnly = input(false, { transform: booleanAttribute });

  /**
   * Exists only once the view is created; calling `open` or `hide` before that throws an error.
   */
  protected readonly modal = viewChild.required(KvModalComponent);
  protected readonly file = signal<ShownFile | null>(null);
  protected readonly kind = computed(() => fileKind(this.file()?.type));
  /**
   * Without `savesByKind` the label is the same for all files. With it, a PDF gets "Descarcă
   * documentul" and any other kind "Descarcă imaginea".
   */
  protected readonly usualLabel = computed(() => {
    if (!this.savesByKind()) return 'Descarcă fișierul';
    return this.kind() === 'pdf' ? 'Descarcă documentul' : 'Descarcă imaginea';
  });
  protected readonly isLoading = signal(true);
  protected readonly isUnreadable = signal(false);
  protected readonly zoomTo = signal(1);

  open(file: ShownFile): void {
    // Set the new file and clear the old state before the dialog appears, so that an error from
    // the last file isn't shown for this one.
    this.file.set(file);
    this.isLoading.set(true);
    this.isUnreadable.set(false);
    this.modal().show({ allowMultiple: true });
  }

  hide(): void {
    this.modal().hide();
  }

  /**
   * Has no upper limit of its own.
   */
  protected zoomIn(): void {
    this.zoomTo.update((zoom) => zoom + ZOOM_STEP);
  }

  /**
   * Stops at the original size: 1.5 becomes 1.25, then 1, and stays there. Steps of 0.25 add up
   * without rounding errors, so zooming in and out returns to the same values.
   */
  protected zoomOut(): void {
    this.zoomTo.update((zoom) => Math.max(zoom - ZOOM_STEP, 1));
  }
}
