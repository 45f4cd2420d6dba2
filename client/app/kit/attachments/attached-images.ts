/*
 * Shows the files attached to a question or to an answer, and lets an admin remove some of them.
 * The files come from one of the two records, while the id that locates them on the server may be
 * passed separately, because an answer is displayed without its question. Both results go to the
 * attachment grid, which reports a removal back here, and this component forwards it to the
 * server.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import type { Question, QuestionAnswer, QuestionFile } from '@model/records/question';
import { AttachmentGridComponent } from './attachment-grid';
import { folderOf } from './question-media';

@Component({
  selector: 'attached-images',
  host: { class: 'attachments' },
  template: `
    @if (files().length) {
      <h3>{{ (containsStrictlyImages() ? 'Imagini atașate' : 'Fișiere atașate') | i18n }}</h3>
      @if (folder(); as folder) {
        <attachment-grid
          [files]="files()"
          [folder]="folder"
          [loading]="isLoading()"
          [removable]="userIsAdmin()"
          (removed)="removeImageByAdmin($event)"
        />
      }
    }
  `,
  imports: [TranslatePipe, AttachmentGridComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AttachedImagesComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);

  readonly question = input<Question | null>();
  readonly answer = input<QuestionAnswer | null>();
  readonly questionId = input<string | null>();
  readonly containsStrictlyImages = input(false, { transform: booleanAttribute });
  readonly loading = input(false);

  /**
   * `before` is undefined on the first calculation, so the grid starts without spinners even if
   * `loading` is already true. Later changes of `loading` are followed in both directions.
   */
  protected readonly isLoading = linkedSignal<boolean, boolean>({
    source: this.loading,
    computation: (loading, before) => !!before && loading,
  });
  protected readonly userIsAdmin = computed(() => this.accounts.role() === 'admin');
  /**
   * An empty `files` array on the question still wins over the answer's files, because `??` skips
   * only null and undefined.
   */
  protected readonly files = computed(() => this.question()?.files ?? this.answer()?.files ?? []);
  private readonly id = computed(() => this.questionId() || this.question()?._id);
  /**
   * Without an id the folder is undefined or empty, and the grid is not rendered. When only
   * `questionId` is given, the spread of the missing question adds nothing, so `folderOf` returns
   * that id.
   */
  protected readonly folder = computed(() => {
    const id = this.id();
    return id && folderOf({ ...this.question(), _id: id });
  });

  protected removeImageByAdmin({ uuid }: QuestionFile): void {
    // The id exists here, because the grid that emits the event is rendered only when there is a
    // folder, and the folder needs an id.
    void this.connection.call('removeImageByAdmin', this.id()!, uuid);
  }
}
