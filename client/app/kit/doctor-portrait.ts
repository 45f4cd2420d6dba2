/*
 * Shows a picture cropped to a circle, or a user icon in the same space. The host's font size is
 * set to the size input, and its width and height of 1em follow from that. When the image fails to
 * load, its picture is remembered in a signal, and the template falls back to the icon for as long
 * as the input stays the same.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { ProfileImageSrcPipe } from '@app/pipes/profile-image-src.pipe';
import type { DoctorProfile } from '@model/records/doctor-profile';

/** A round profile picture, or an icon if the picture is missing or can't be loaded. */
@Component({
  selector: 'doctor-portrait',
  template: `
    @if (picture() !== missing() && picture(); as picture) {
      <img
        [alt]="name()"
        [width]="size()"
        [height]="size()"
        [loading]="priority() ? 'eager' : 'lazy'"
        [attr.fetchpriority]="priority() ? 'high' : null"
        [src]="picture | profileImageSrc: 'webp' : size()"
        (error)="missing.set(picture)"
      />
    } @else {
      <i class="user circle icon" aria-hidden="true"></i>
    }
  `,
  styles: `
    :host {
      display: block;
      flex: none;
      width: 1em;
      height: 1em;
      container-type: inline-size;
    }
    img,
    .icon {
      display: block;
      width: 100%;
      height: 100%;
      margin: 0;
    }
    img {
      border-radius: 50%;
      background: var(--primary-tint);
      object-fit: cover;
    }
    .icon {
      color: var(--silhouette);
      font-size: 100cqi;
      line-height: 1;
      text-size-adjust: none;
    }
  `,
  host: { '[style.font-size.px]': 'size()' },
  imports: [ProfileImageSrcPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorPortrait {
  readonly picture = input.required<DoctorProfile['profilePicture']>();
  readonly name = input('');
  /** In pixels. */
  readonly size = input.required<string>();
  readonly priority = input(false, { transform: booleanAttribute });

  /**
   * Holds the picture that failed rather than a flag, so a different picture is tried without a
   * reset. An undefined picture equals the initial value and gives the icon at once.
   */
  protected readonly missing = signal<DoctorProfile['profilePicture']>(undefined);
}
