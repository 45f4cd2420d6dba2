/*
 * Shows files as a grid of numbered thumbnails and opens the clicked one in a dialog. Thumbnails
 * use the first page for a PDF and a small picture or an icon for other files, while the dialog
 * gets a larger version or the PDF itself. The parent must pass the folder along with the files,
 * because the files don't know which question they belong to. The grid never deletes anything: it
 * emits the file and leaves the removal to the parent.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { Loader } from '@app/kit/loader';
import { PdfDocumentComponent } from '@app/kit/pdf/pdf-document';
import { FileDialog } from '@app/kit/viewers/file-dialog';
import type { QuestionFile } from '@model/records/question';
import { fileKind, savedAs } from '@model/rules/file-types';
import { FilePicture } from './file-picture';
import { mediaUrl } from './question-media';

/**
 * A file without a type is not treated as a PDF.
 */
const isPdf = ({ type }: QuestionFile): boolean => type === 'application/pdf';

/**
 * The numbers come from the position in the list, starting at 1, so removing a file renumbers
 * those after it. The delete button needs both `removable` and the file's own `admin` flag. While
 * `loading` is true, a spinner replaces each thumbnail, but the files can still be opened.
 */
@Component({
  selector: 'attachment-grid',
  template: `
    <div class="grid">
      @for (file of files(); track file.uuid; let index = $index) {
        @let number = index + 1;
        @let name = ('Fișier' | i18n) + ' ' + number;
        <div>
          <button type="button" class="plain-button" [attr.aria-label]="name" (click)="open(file, number)">
            <span class="frame">
              @if (loading()) {
                <span class="ui active loader"></span>
              } @else if (isPdf(file)) {
                <pdf-document firstPageOnly [address]="mediaUrl(folder(), file.uuid)">
                  <i class="big file pdf outline icon"></i>
                </pdf-document>
              } @else {
                <file-picture
                  [name]="name"
                  [type]="file.type"
                  [address]="mediaUrl(folder(), file.uuid, '150x150')"
                />
              }
            </span>
            <span aria-hidden="true">{{ name }}</span>
          </button>
          @if (removable() && file.admin) {
            <button type="button" class="ui circular label" (click)="removed.emit(file)">
              <i class="close icon"></i>
              {{ 'Șterge' | i18n }}
            </button>
          }
        </div>
      }
    </div>
    <file-dialog />
  `,
  styles: `
    .grid {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(max(6.25rem, 100% / 7), 1fr));
      gap: 1rem 0.5rem;
      justify-items: start;
      text-align: center;
    }
    .frame {
      position: relative;
      display: grid;
      place-content: center;
      width: 100px;
      height: 100px;
      margin-bottom: 0.25rem;
      overflow: hidden;
      border: 1px solid var(--line);
      border-radius: var(--radius);
      background: var(--page);
    }
    file-picture {
      width: 100px;
      height: 100px;
    }
  `,
  imports: [FileDialog, FilePicture, TranslatePipe, Loader, PdfDocumentComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AttachmentGridComponent {
  private readonly translate = inject(TranslateService);
  /**
   * A required view child can be read only after the view has been created. `open` meets this
   * condition because it runs on a click in that view.
   */
  private readonly dialog = viewChild.required(FileDialog);

  readonly files = input.required<readonly QuestionFile[]>();
  /** The question id in the URLs of the files, as returned by `folderOf`. */
  readonly folder = input.required<string>();
  readonly loading = input(false);
  readonly removable = input(false);
  /**
   * Affects only the titles and file names chosen in `open`, not the thumbnails.
   */
  readonly areReports = input(false, { transform: booleanAttribute });

  readonly removed = output<QuestionFile>();

  /**
   * Exposed as fields because the template can't call functions of the module directly.
   */
  protected readonly isPdf = isPdf;
  protected readonly mediaUrl = mediaUrl;

  /**
   * Builds the dialog's title, address and download name. For example, the third file, with the
   * type "image/jpeg" and outside reports, has the title key "Imagine" and the name key "imagine";
   * untranslated, they give "Imagine 3" and "imagine-3.jpg".
   */
  protected open(file: QuestionFile, number: number): void {
    const { uuid, type } = file;
    const isPicture = !!type && !isPdf(file) && !this.areReports();
    // The two spellings are separate translation keys. The one with the diacritic is used only for
    // PDF files in reports.
    const fileWord = isPdf(file) && this.areReports() ? 'fișier' : 'fisier';
    const name = `${this.translate.instant(isPicture ? 'imagine' : fileWord)}-${number}`;
    // A PDF is requested without a size, so its URL has no size segment; other files are requested
    // in the size "default". Pictures are named ".jpg" whatever their MIME type, and `savedAs`
    // completes the other names.
    this.dialog().open({
      title: `${this.translate.instant(isPicture ? 'Imagine' : 'Fișier')} ${number}`,
      address: mediaUrl(this.folder(), uuid, isPdf(file) ? undefined : 'default'),
      fileName: fileKind(type) === 'image' ? `${name}.jpg` : savedAs(name, type),
      type,
    });
  }
}
