/*
 * Handles the source of a row's medical images, where the row itself holds the mode, the link and
 * the archives. The component passes a chosen archive to the row together with the rules for
 * accepting it, and logs what was added or removed.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { AcceptedFiles, hasType, MEGABYTE } from '@app/services/uploads/file-checks';
import { FilePicker } from '@app/services/uploads/file-picker';
import { MAX_ATTACHMENT_SIZE_GB } from '@model/tables/question-kinds';
import { MedicalImagisticRow, MAX_LINK_INFO_CHARS } from './interpretation-rows';

const isZip = hasType('application/zip', 'application/x-zip-compressed');
/**
 * The file name counts as well as the type, since browsers often report no type for RAR and 7z
 * files. A file "scan.RAR" without a type passes by its ending, whatever its case, and a ZIP
 * passes by its type even under another name.
 */
const archives: AcceptedFiles = {
  isAccepted: (file) => isZip(file) || /\.(rar|7z|zip)$/i.test(file.name),
  supported: 'arhive de tipul ZIP, RAR sau 7z',
  largest: MAX_ATTACHMENT_SIZE_GB * 1024 * MEGABYTE - 1,
  largestName: `${MAX_ATTACHMENT_SIZE_GB}GB`,
  kind: 'arhivă imagistică medicală',
};

/** Lets the patient upload an archive of medical images, or enter a link to them. */
@Component({
  selector: 'imaging-source',
  templateUrl: './imaging-source.html',
  styleUrl: './interpretation-row.css',
  styles: `
    .modes {
      display: grid;
      grid-template-columns: 1fr auto 1fr;
      gap: 0.5rem;
      align-items: center;
    }
    .modes > .button {
      margin: 0;
      padding-inline: 0.5rem;
    }
  `,
  imports: [FilePicker, FormField, ReactiveFormsModule, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ImagingSource {
  private readonly analytics = inject(AnalyticsService);
  protected readonly mostLinkInfo = MAX_LINK_INFO_CHARS;

  readonly row = input.required<MedicalImagisticRow>();
  readonly index = input.required<number>();
  readonly wasSubmitted = input.required<boolean>();

  /**
   * Waits for the row's uploads to take the file, and logs nothing if they don't. The first row,
   * at index 0, is logged as item 1.
   */
  protected async addArchive(file: File): Promise<void> {
    if (!(await this.row().archives.add(file, archives))) return;
    this.analytics.log('AddMedicalImagisticArchive', analyticsAction`{ item: ${this.index() + 1} }`);
  }

  /**
   * Only logs: it doesn't touch the row's archives. The fixed numbers stand for one archive
   * removed and none left.
   */
  protected trackRemovedArchive(): void {
    this.analytics.log(
      'RemoveMedicalImagisticArchive',
      analyticsAction`{ item: ${this.index() + 1}, file: 1, newSize: 0 }`,
    );
  }
}
