/*
 * Lets the patient choose, follow, retry and remove a single archive in a list of uploads that the
 * parent passes in. A chosen file is checked first and then handed to the uploads, whose first
 * item drives the template: with an item it shows the name and state, without one the file
 * chooser. Adding and removing are logged with the place of the investigation, counted from 1.
 */
import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { IconButton } from '@app/kit/icon-button';
import { AnalyticsService } from '@app/services/analytics.service';
import { told } from '@app/services/told-fields';
import { AcceptedFiles, fileCheck, hasType, MEGABYTE } from '@app/services/uploads/file-checks';
import type { FileUploads } from '@app/services/uploads/file-uploads';
import { MAX_ATTACHMENT_SIZE_GB } from '@model/tables/question-kinds';

/**
 * Shared by all instances of the component, so that each one gets its own element id.
 */
let archives = 0;

/**
 * The size limit is one less than the full amount: for a maximum of 2 it is 2 × 1024 × MEGABYTE −
 * 1. The name shown for it stays the round number.
 */
const accepted: AcceptedFiles = {
  isAccepted: hasType(
    'application/zip',
    'application/x-zip-compressed',
    'application/x-rar-compressed',
    'application/x-7z-compressed',
  ),
  supported: 'arhive de tipul ZIP, RAR sau 7z',
  largest: MAX_ATTACHMENT_SIZE_GB * 1024 * MEGABYTE - 1,
  largestName: `${MAX_ATTACHMENT_SIZE_GB}GB`,
  kind: 'arhivă imagistică medicală',
};

/** Takes the one archive of an investigation's images: large, so that its progress matters. */
@Component({
  selector: 'imaging-archive',
  template: `
    <p>{{ 'Încarcă arhiva ce conține imagistica în format ZIP / RAR / 7ZIP' | i18n }}</p>
    @if (archive(); as archive) {
      <div class="archive">
        <i class="big folder outline icon" aria-hidden="true"></i>
        <div>
          {{ archive.name }}
          @if (archive.state === 'failed') {
            <p class="field-error">{{ 'Încărcarea a eșuat' | i18n }}</p>
            <button type="button" class="plain-button link" (click)="uploads().retry(archive.uuid)">
              {{ 'Reîncearcă' | i18n }}
            </button>
          } @else if (archive.state === 'uploading') {
            <progress
              id="uploadLargeFileProgressBar-{{ at() }}"
              max="1"
              [value]="archive.progress"
              [attr.aria-label]="('Se încarcă' | i18n) + ' ' + archive.name"
            ></progress>
            <small aria-hidden="true">{{ archive.progress * 100 | number: '1.0-0' }}%</small>
          }
        </div>
        <button
          type="button"
          iconButton="trash alternate outline"
          [attr.aria-label]="'Șterge arhiva' | i18n"
          (click)="remove()"
        ></button>
      </div>
    } @else {
      <input #chooser type="file" class="visually-hidden" [id]="id" (change)="add(chooser)" />
      <label class="ui fluid button" [for]="id">
        <i class="upload icon" aria-hidden="true"></i>
        {{ 'Adaugă arhivă' | i18n }}
      </label>
    }
  `,
  styleUrl: './extra-content.css',
  styles: `
    .archive {
      display: flex;
      gap: 0.75rem;
      align-items: center;
    }
    .archive > div {
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    .archive progress {
      display: block;
      width: 100%;
      accent-color: var(--primary);
    }
    .archive .icon.button {
      margin: 0;
    }
  `,
  imports: [IconButton, DecimalPipe, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ImagingArchive {
  private readonly analytics = inject(AnalyticsService);
  private readonly checked = fileCheck();

  /**
   * Belongs to the parent, so the archive is not tied to the life of this component.
   */
  readonly uploads = input.required<FileUploads>();
  /** The place of the investigation among those of the question, from 0. */
  readonly at = input.required<number>();

  /**
   * Links the label to the hidden input. With a repeated id, a click on the label could open the
   * chooser of another investigation.
   */
  protected readonly id = `archive-${++archives}`;
  /**
   * Undefined while the list is empty, which brings the chooser back. Since the chooser is gone as
   * soon as there is an item, a second archive can't be picked here.
   */
  protected readonly archive = computed(() => this.uploads().items()[0]);

  /**
   * The file is taken out before the input is emptied, because emptying it also drops its file
   * list. Without the emptying, choosing the same file again after a refusal would fire no change
   * event. Nothing is logged if no file was chosen, the check gives none back, or the uploads
   * don't take it.
   */
  protected async add(chooser: HTMLInputElement): Promise<void> {
    const chosen = chooser.files?.[0];
    chooser.value = '';
    const file = chosen && (await this.checked(chosen, accepted));
    if (!file || !(await this.uploads().add(file))) return;
    this.analytics.log('AddMedicalImagisticArchive', told`{ item: ${this.at() + 1} }`);
  }

  /**
   * Called only from the button that the template shows beside an existing archive, which is what
   * makes the non-null assertion hold. The logged size is a fixed 0 because there is one archive
   * at most.
   */
  protected remove(): void {
    this.uploads().remove(this.archive()!.uuid);
    this.analytics.log(
      'RemoveMedicalImagisticArchive',
      told`{ item: ${this.at() + 1}, file: 1, newSize: 0 }`,
    );
  }
}
