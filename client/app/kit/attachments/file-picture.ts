/*
 * Chooses between an `<img>` and an icon from the file's MIME type and address. A picture is tried
 * first, and if loading fails, the error event switches the same component to the icon. The icon
 * still matches the kind of file, so a broken picture gets the picture icon.
 */
import { ChangeDetectionStrategy, Component, computed, input, linkedSignal } from '@angular/core';
import { fileKind } from '@model/rules/file-types';

/**
 * The keys are the kinds returned by `fileKind`.
 */
const icons = { image: 'file image', video: 'file video', pdf: 'file pdf', other: 'file alternate' };

/** Shows a picture, or an icon for other files and for pictures that the browser can't draw. */
@Component({
  selector: 'file-picture',
  template: `
    @if (isDrawn()) {
      <img loading="lazy" decoding="async" [alt]="name()" [src]="address()" (error)="isDrawn.set(false)" />
    } @else {
      <i class="huge {{ icon() }} icon" aria-hidden="true"></i>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template: 100% / 100%;
      place-items: center;
    }
    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
    .icon.icon {
      margin: 0;
      color: var(--primary);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FilePicture {
  readonly address = input.required<string>();
  /** MIME type. */
  readonly type = input<string>();
  readonly name = input('');

  private readonly kind = computed(() => fileKind(this.type()));
  protected readonly icon = computed(() => icons[this.kind()]);
  /**
   * Writable, so that the error handler can set it to false. A new address or kind recalculates
   * it, which gives the next picture its own attempt after a failure.
   */
  protected readonly isDrawn = linkedSignal(() => !!this.address() && this.kind() === 'image');
}
