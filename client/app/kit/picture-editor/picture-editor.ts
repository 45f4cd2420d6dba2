import { ChangeDetectionStrategy, Component, input, signal, viewChild } from '@angular/core';
import { ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { ProfileImageSrcPipe } from '@app/pipes/profile-image-src.pipe';
import type { PictureReference } from '@model/records/picture';
import { ImageCropperComponent } from 'ngx-image-cropper';

@Component({
  selector: 'picture-editor',
  templateUrl: './picture-editor.html',
  styleUrl: './picture-editor.css',
  host: { class: 'field', role: 'group', 'aria-labelledby': 'picture-label' },
  imports: [TranslatePipe, ProfileImageSrcPipe, KvTooltipDirective, ImageCropperComponent, ...KV_MODAL],
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: PictureEditorComponent, multi: true }],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PictureEditorComponent implements ControlValueAccessor {
  /** Expects translated text. */
  readonly hint = input('');
  private readonly profilePictureModal = viewChild.required(KvModalComponent);

  protected readonly picture = signal<PictureReference | null>(null);
  protected readonly file = signal<File | undefined>(undefined);
  protected readonly isUnreadable = signal(false);
  protected readonly croppedImage = signal<string | null>(null);

  private changed: (picture: PictureReference | null) => void = () => {};

  writeValue(picture: PictureReference | null): void {
    this.picture.set(picture);
  }

  registerOnChange(changed: typeof this.changed): void {
    this.changed = changed;
  }

  registerOnTouched(): void {}

  protected editPictureModal(): void {
    this.profilePictureModal().show();
  }

  protected closeModal(): void {
    this.profilePictureModal().hide();
  }

  protected chooseFile({ files }: HTMLInputElement): void {
    if (!files?.length) return;
    this.croppedImage.set(null);
    this.isUnreadable.set(false);
    this.file.set(files[0]);
  }

  protected setProfilePicture(): void {
    this.set(this.croppedImage());
    this.closeModal();
  }

  protected removeProfilePicture(): void {
    this.set(null);
  }

  private set(picture: PictureReference | null): void {
    this.picture.set(picture);
    this.changed(picture);
  }
}
