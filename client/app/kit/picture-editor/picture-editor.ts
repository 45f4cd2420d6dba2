/*
 * Lets the user choose, crop and remove a picture as a single form control. The chosen file is
 * reduced first, then kept in `file`, while the crop waits in `croppedImage` until the user
 * confirms it. Only confirming or removing changes `picture` and informs the form, so closing the
 * dialog leaves the form's value as it was.
 */
import { ChangeDetectionStrategy, Component, input, signal, viewChild } from '@angular/core';
import { ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { ProfileImageSrcPipe } from '@app/pipes/profile-image-src.pipe';
import type { PictureReference } from '@model/records/picture';
import { ImageCropperComponent } from 'ngx-image-cropper';

/** Larger photos are reduced until their short side has this length, in pixels. */
const MAX_SHORT_SIDE = 1200;

/** Reduces large photos, because the cropper would block the page while it computes each pixel. */
async function reducedPhoto(file: File): Promise<File> {
  // Applies the rotation stored in the photo, so that width and height are those the user sees.
  const photo = await createImageBitmap(file, { imageOrientation: 'from-image' });
  // A photo of 4000 × 3000 pixels gets the scale 1200 / 3000 = 0.4 and becomes 1600 × 1200. From a
  // scale of 1 up, the file is already small enough and is returned unchanged.
  const scale = MAX_SHORT_SIDE / Math.min(photo.width, photo.height);
  if (scale >= 1) return file;
  const canvas = new OffscreenCanvas(photo.width * scale, photo.height * scale);
  canvas.getContext('2d')!.drawImage(photo, 0, 0, canvas.width, canvas.height);
  // Free the memory now: a large photo takes some 200 MB.
  photo.close();
  // Browsers write PNG when they can't encode the requested type, so the new file takes its type
  // from the result and not from the original.
  const reduced = await canvas.convertToBlob({ type: file.type });
  return new File([reduced], file.name, { type: reduced.type });
}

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

  /**
   * Does nothing until the form registers its own callback.
   */
  private changed: (picture: PictureReference | null) => void = () => {};

  /**
   * Called by the form, so it must not report the value back through `changed`.
   */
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

  protected async chooseFile(chooser: HTMLInputElement): Promise<void> {
    const file = chooser.files?.[0];
    if (!file) return;
    // Drop the previous photo's crop and error before the slow reduction starts.
    this.croppedImage.set(null);
    this.isUnreadable.set(false);
    // If the photo can't be reduced, use the original: the cropper shows an error message for unreadable files.
    const photo = await reducedPhoto(file).catch(() => file);
    // The user may have chosen another file during the reduction. If A was replaced by B, the late
    // result for A is dropped here.
    if (chooser.files?.[0] === file) this.file.set(photo);
  }

  protected setProfilePicture(): void {
    this.set(this.croppedImage());
    this.closeModal();
  }

  protected removeProfilePicture(): void {
    this.set(null);
  }

  /**
   * For changes made by the user: updates the view and the form together.
   */
  private set(picture: PictureReference | null): void {
    this.picture.set(picture);
    this.changed(picture);
  }
}
