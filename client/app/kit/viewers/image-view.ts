import { ChangeDetectionStrategy, Component, computed, inject, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { mediaFolder, mediaUrl } from '@app/kit/attachments/question-media';
import { Loader } from '@app/kit/loader';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { ViewerActionsComponent } from './viewer-actions';
import { ZoomFrameDirective } from './zoom-frame';

/** Shows one picture attached to a question. */
@Component({
  selector: 'image-view',
  template: `
    <kv-modal class="small viewer" [title]="title()" (onModalHide)="picture.set(null)">
      <modal-content>
        @if (picture(); as picture) {
          <div zoomFrame>
            <img
              [src]="picture.address"
              [alt]="title()"
              (load)="isLoading.set(false)"
              (error)="isLoading.set(false)"
            />
            @if (isLoading()) {
              <div class="ui active loader"></div>
            }
          </div>
          <p class="zoom-hint">{{ 'Mărește imaginea cu 2 degete' | i18n }}</p>
        }
      </modal-content>
      <modal-actions>
        @if (picture(); as picture) {
          <viewer-actions
            [address]="picture.address"
            [fileName]="fileName()"
            (closed)="imageViewModal().hide()"
          />
        }
      </modal-actions>
    </kv-modal>
  `,
  styles: `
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
  imports: [TranslatePipe, Loader, ZoomFrameDirective, ViewerActionsComponent, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ImageViewComponent {
  private readonly translate = inject(TranslateService);
  protected readonly imageViewModal = viewChild.required(KvModalComponent);

  protected readonly picture = signal<{ number: number; address: string; isFile: boolean } | null>(null);
  protected readonly isLoading = signal(true);
  protected readonly title = computed(() => this.named('Fișier', 'Imagine', ' '));
  protected readonly fileName = computed(() => `${this.named('fisier', 'imagine', '-')}.jpg`);

  /** `imageNumber` counts from 1. */
  open(
    imageNumber: number,
    fileId: string,
    questionId: string,
    isFile = true,
    duplicateQuestionId: string | null = null,
    isFollowUp = false,
  ): void {
    const folder = mediaFolder(questionId, duplicateQuestionId, isFollowUp);
    this.picture.set({ number: imageNumber, address: mediaUrl(folder, fileId, 'default'), isFile });
    this.isLoading.set(true);
    this.imageViewModal().show({ allowMultiple: true });
  }

  private named(file: string, image: string, joint: string): string {
    const picture = this.picture();
    return picture ? this.translate.instant(picture.isFile ? file : image) + joint + picture.number : '';
  }
}
