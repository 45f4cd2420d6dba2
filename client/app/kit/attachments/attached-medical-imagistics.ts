/*
 * Presents the medical imaging attached to a question and supplies its external template with
 * archive addresses, archive names, support contacts and a copy action. Addresses are built from
 * the question's folder, so a second opinion points to the files of the original question. Copying
 * goes through the shared clipboard helper, which receives the success text already translated.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { clipboard } from '@app/kit/clipboard';
import { BilingualPipe } from '@app/pipes/bilingual.pipe';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { SUPPORT_EMAIL, SUPPORT_PHONE } from '@model/deployment';
import type { Question } from '@model/records/question';
import { archiveName } from './archive-name';
import { folderOf, mediaUrl } from './question-media';
import { ReportFilesComponent } from './report-files';

@Component({
  selector: 'attached-medical-imagistics',
  host: { class: 'attachments' },
  templateUrl: './attached-medical-imagistics.html',
  styles: `
    .archive {
      display: flex;
      align-items: center;
      gap: 0.75rem;
      margin: 0;
      text-align: left;
    }
    .archive > span {
      flex: 1;
      overflow-wrap: anywhere;
    }
    .archive > .icon {
      margin: 0;
    }
    .segment > h4 {
      margin-top: 0;
    }
    .link-heading {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 1rem;
      margin-bottom: 0.5rem;
    }
    .link-heading > h4 {
      margin: 0;
    }
    .link-heading > .button {
      flex: none;
      margin: 0;
    }
    .as-typed {
      white-space: pre-wrap;
    }
  `,
  imports: [TranslatePipe, BilingualPipe, ReportFilesComponent, SystemBrowserDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AttachedMedicalImagisticsComponent {
  private readonly translate = inject(TranslateService);
  private readonly copy = clipboard();

  readonly question = input<Question | null>();

  protected readonly supportEmail = SUPPORT_EMAIL;
  protected readonly supportPhone = SUPPORT_PHONE;

  /**
   * Templates can reach only members of the class, so the imported function is exposed as a field.
   */
  protected readonly archiveName = archiveName;

  /**
   * Call this only while a question is bound, because `folderOf` reads its fields without a null
   * check. For a question "copy" with the `duplicateQuestionId` "original" that is not a
   * follow-up, file "a.zip" gives a path ending in "media/questions/original/a.zip". No size is
   * passed, so the path has no size segment.
   */
  protected archiveAddress(fileId: string): string {
    return mediaUrl(folderOf(this.question()!), fileId);
  }

  protected copyToClipboard(text: string): void {
    // The promise is not awaited, so the click handler returns before the copy has finished or
    // failed.
    void this.copy(text, this.translate.instant('Link copiat cu succes!'));
  }
}
