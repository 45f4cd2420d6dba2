import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  Directive,
  ElementRef,
  inject,
  input,
  OnDestroy,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ToastList } from '@app/kit/toast/toast-list';
import { OpenDialogs } from './open-dialogs';

export interface ModalOptions {
  /** Opens over the dialogs that are open already; otherwise those close first. */
  allowMultiple?: boolean;
  /** Blurs the page behind. */
  blurring?: boolean;
  /** False: no field takes the focus when the dialog opens. */
  autofocus?: boolean;
}

/** The two places of a dialog that its owner fills. */
@Directive({ selector: 'modal-content, modal-actions' })
export class KvModalTagsDirective {}

/**
 * The frame of every dialog. Its owner embeds it, fills `modal-content` and `modal-actions`, and opens it
 * with `show`. The browser's own dialog keeps the focus inside, gives it back afterwards and leaves the
 * page behind untouchable.
 */
@Component({
  selector: 'kv-modal',
  templateUrl: './modal.html',
  imports: [TranslatePipe, ToastList],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KvModalComponent implements OnDestroy {
  private readonly openDialogs = inject(OpenDialogs);
  private readonly dialog = viewChild.required<ElementRef<HTMLDialogElement>>('dialog');

  readonly class = input('');
  readonly title = input('');
  readonly icon = input('');
  readonly contentClass = input('');
  readonly noActions = input(false, { transform: booleanAttribute });
  readonly isTitleCentered = input(false, { transform: booleanAttribute });

  readonly onModalShow = output<true>();
  readonly onModalHide = output<true>();

  protected readonly blurring = signal(false);
  protected readonly isTopmost = computed(() => this.openDialogs.topmost() === this);
  private active = false;

  /** The dialog box. */
  get modal(): HTMLDialogElement {
    return this.dialog().nativeElement;
  }

  show({ allowMultiple = false, blurring = false, autofocus = true }: ModalOptions = {}): void {
    if (!allowMultiple) {
      for (const other of untracked(() => this.openDialogs.all())) if (other !== this) other.hide();
    }
    this.blurring.set(blurring);
    if (!this.active) {
      this.active = true;
      this.openDialogs.add(this);
      this.modal.showModal();
      this.placeFocus(autofocus);
    }
    this.onModalShow.emit(true);
  }

  hide(): void {
    if (!this.active) return;
    this.active = false;
    this.openDialogs.remove(this);
    this.modal.close();
    // Not left to the dialog's own event, which comes too late for a dialog that opens in this one's place.
    this.onModalHide.emit(true);
  }

  isActive(): boolean {
    return this.active;
  }

  ngOnDestroy(): void {
    this.openDialogs.remove(this);
  }

  protected hideOnOutsideClick(event: PointerEvent): void {
    const { left, right, top, bottom } = this.modal.getBoundingClientRect();
    const { clientX: x, clientY: y } = event;
    const isOutside = x < left || x > right || y < top || y > bottom;
    if (event.target === this.modal && isOutside) this.hide();
  }

  private placeFocus(onField: boolean): void {
    const field =
      onField && this.modal.querySelector<HTMLElement>('modal-content :is(input, textarea, select)');
    (field || this.modal).focus();
  }
}

/** What a dialog component imports. */
export const KV_MODAL = [KvModalComponent, KvModalTagsDirective] as const;
