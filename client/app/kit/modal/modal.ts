import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  Directive,
  effect,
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
  /** Leaves other dialogs open below this dialog. */
  allowMultiple?: boolean;
  blurring?: boolean;
  /** If false, the dialog itself gets the focus, not its first field. */
  autofocus?: boolean;
}

@Directive({ selector: 'modal-content, modal-actions' })
export class KvModalTagsDirective {}

/** Edited fields. E-mail addresses, passwords, searches, and fields that are saved on leaving them don't count. */
const UNSAVED =
  ':is(textarea, input:not([type=email], [type=password], [type=search])).ng-dirty:not(.saved-on-leaving *)';

/** Lets Escape close the dialog from any field, except from a select field whose list is open. */
function keepEscapeForDialog(event: KeyboardEvent): void {
  const isFieldOpen = (event.target as Element).closest('ng-select:has(ng-dropdown-panel)');
  if (event.key === 'Escape' && !isFieldOpen) event.stopPropagation();
}

/** The frame of a dialog. The parent component fills `modal-content` and `modal-actions`, and calls `show`. */
@Component({
  selector: 'kv-modal',
  templateUrl: './modal.html',
  imports: [KvModalTagsDirective, TranslatePipe, ToastList],
  // A `title` in the template would also be an attribute, which screen readers read even while the dialog is closed.
  host: { '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KvModalComponent implements OnDestroy {
  private readonly openDialogs = inject(OpenDialogs);
  private readonly dialog = viewChild.required<ElementRef<HTMLDialogElement>>('dialog');

  readonly class = input('');
  readonly title = input('');
  /** The name for screen readers if there is no title. */
  readonly label = input('');
  readonly icon = input('');
  readonly contentClass = input('');
  readonly noActions = input(false, { transform: booleanAttribute });
  readonly isTitleCentered = input(false, { transform: booleanAttribute });

  /** True if closing needs no confirmation, because typed text is restored when the dialog opens again. */
  readonly keepsText = input(false, { transform: booleanAttribute });

  /** While true, the user can't close the dialog. */
  readonly isLocked = input(false);

  /** True if the dialog itself handles "back". */
  readonly hasSteps = input(false, { transform: booleanAttribute });

  readonly onModalShow = output<true>();
  readonly onModalHide = output<true>();

  readonly notice = signal('');

  protected readonly blurring = signal(false);
  protected readonly question = viewChild<KvModalComponent>('question');
  protected readonly hasQuestion = signal(false);
  protected readonly isTopmost = computed(() => this.openDialogs.topmost() === this);
  private active = false;

  constructor() {
    effect(() => {
      if (this.question()) untracked(() => this.ask());
    });
  }

  get modal(): HTMLDialogElement {
    return this.dialog().nativeElement;
  }

  show({ allowMultiple = false, blurring = false, autofocus = true }: ModalOptions = {}): void {
    // The user may have left the screen since the click. An invisible dialog would hide all toasts.
    if (!this.modal.isConnected) return;
    if (!allowMultiple) {
      // Don't close a dialog that contains this dialog, because both would disappear.
      const others = this.openDialogs.all().filter(({ modal }) => !modal.contains(this.modal));
      others.forEach((other) => other.hide());
    }
    this.blurring.set(blurring);
    if (!this.active) {
      this.active = true;
      this.openDialogs.add(this);
      this.modal.addEventListener('keydown', keepEscapeForDialog, { capture: true });
      this.modal.showModal();
      this.placeFocus(autofocus);
    }
    this.onModalShow.emit(true);
  }

  hide(): void {
    if (!this.active) return;
    this.question()?.hide();
    this.active = false;
    this.openDialogs.remove(this);
    this.modal.close();
    // Don't wait for the browser's `close` event, which comes too late if another dialog opens right away.
    this.onModalHide.emit(true);
  }

  /** Closes the dialog, but asks first if unsaved text would be lost. */
  leave(): void {
    if (this.isLocked()) return;
    if (this.holdsUnsavedText()) this.ask();
    else this.hide();
  }

  isActive(): boolean {
    return this.active;
  }

  ngOnDestroy(): void {
    this.openDialogs.remove(this);
  }

  /** Ignores the `cancel` event of a file field in the dialog. */
  protected hideOnEscape(event: Event): void {
    if (event.target !== this.modal || !event.cancelable) return;
    event.preventDefault();
    this.leave();
  }

  /** Ignores a late event if the dialog is already open again. */
  protected hideOnClose(): void {
    if (this.modal.open) return;
    // After repeated Escapes, the browser may close the dialog without asking.
    if (this.active && (this.isLocked() || this.holdsUnsavedText())) {
      this.modal.showModal();
      this.leave();
    } else this.hide();
  }

  /** In Firefox, one Escape may close this dialog together with the confirmation dialog about unsaved text. */
  protected reopen(): void {
    if (this.active && !this.modal.open) this.modal.showModal();
  }

  /** Uses `mousedown`: after `pointerdown`, the same tap could also click the page behind the dialog. */
  protected hideOnOutsideClick(event: MouseEvent): void {
    const { left, right, top, bottom } = this.modal.getBoundingClientRect();
    const { clientX: x, clientY: y } = event;
    const isOutside = x < left || x > right || y < top || y > bottom;
    if (event.target !== this.modal || !isOutside) return;
    event.preventDefault();
    this.leave();
  }

  private ask(): void {
    this.hasQuestion.set(true);
    this.question()?.show({ allowMultiple: true, autofocus: false });
  }

  private holdsUnsavedText(): boolean {
    // Closing needs no confirmation while the text is being sent.
    if (this.keepsText() || this.modal.querySelector('.loading.button')) return false;
    return [...this.modal.querySelectorAll<HTMLInputElement>(UNSAVED)].some(({ value }) => value.trim());
  }

  private placeFocus(onField: boolean): void {
    const field =
      onField &&
      this.modal.querySelector<HTMLElement>('modal-content :is(input, textarea, select):not([hidden])');
    (field || this.modal).focus();
  }
}

@Component({
  selector: 'button[closesModal]',
  template: "<ng-content>{{ 'Anulează' | i18n }}</ng-content>",
  imports: [TranslatePipe],
  host: { type: 'button', class: 'ui button', '[disabled]': 'modal.isLocked()', '(click)': 'modal.hide()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ClosesModal {
  protected readonly modal = inject(KvModalComponent);
}

export const KV_MODAL = [KvModalComponent, KvModalTagsDirective, ClosesModal] as const;
