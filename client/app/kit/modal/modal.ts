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
  /** Opens over the dialogs that are open already; otherwise those close first. */
  allowMultiple?: boolean;
  /** Blurs the page behind. */
  blurring?: boolean;
  /** False: no field takes the focus when the dialog opens. */
  autofocus?: boolean;
}

/** The two places of a dialog that its owner fills. Without actions of its own, a dialog has an "Ok" that closes it. */
@Directive({ selector: 'modal-content, modal-actions' })
export class KvModalTagsDirective {}

/** What was typed and isn't saved: fields know it. Addresses and passwords are soon there again, if the browser hasn't filled them in. */
const UNSAVED = ':is(textarea, input:not([type=email], [type=password], [type=search])).ng-dirty';

/** A field with an open list of choices closes that first; without one, some would keep the key from the dialog. */
function leaveToDialog(event: KeyboardEvent): void {
  const isFieldOpen = (event.target as Element).closest('ng-select:has(ng-dropdown-panel)');
  if (event.key === 'Escape' && !isFieldOpen) event.stopPropagation();
}

/**
 * The frame of every dialog. Its owner embeds it, fills `modal-content` and `modal-actions`, and opens it
 * with `show`. The browser's own dialog keeps the focus inside, gives it back afterwards and leaves the
 * page behind untouchable.
 */
@Component({
  selector: 'kv-modal',
  templateUrl: './modal.html',
  imports: [KvModalTagsDirective, TranslatePipe, ToastList],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KvModalComponent implements OnDestroy {
  private readonly openDialogs = inject(OpenDialogs);
  private readonly dialog = viewChild.required<ElementRef<HTMLDialogElement>>('dialog');

  readonly class = input('');
  readonly title = input('');
  /** What screen readers call a dialog that shows no title. */
  readonly label = input('');
  readonly icon = input('');
  readonly contentClass = input('');
  readonly noActions = input(false, { transform: booleanAttribute });
  readonly isTitleCentered = input(false, { transform: booleanAttribute });

  /** What is typed here is there again when the dialog opens anew, so closing it asks nothing. */
  readonly keepsText = input(false, { transform: booleanAttribute });

  /** Its steps are in the browser's history, and "back" leads through them. */
  readonly hasSteps = input(false, { transform: booleanAttribute });

  readonly onModalShow = output<true>();
  readonly onModalHide = output<true>();

  /** What people have to know before they press one of its buttons. */
  readonly notice = signal('');

  protected readonly blurring = signal(false);
  /** Asks before what was typed is gone. Most dialogs never need it. */
  protected readonly question = viewChild<KvModalComponent>('question');
  protected readonly hasQuestion = signal(false);
  protected readonly isTopmost = computed(() => this.openDialogs.topmost() === this);
  private active = false;

  constructor() {
    effect(() => {
      if (this.question()) untracked(() => this.ask());
    });
  }

  /** The dialog box. */
  get modal(): HTMLDialogElement {
    return this.dialog().nativeElement;
  }

  show({ allowMultiple = false, blurring = false, autofocus = true }: ModalOptions = {}): void {
    if (!allowMultiple) {
      // A dialog that this one is a part of has to stay, or this one couldn't be seen.
      const others = untracked(() => this.openDialogs.all()).filter(
        ({ modal }) => !modal.contains(this.modal),
      );
      others.forEach((other) => other.hide());
    }
    this.blurring.set(blurring);
    if (!this.active) {
      this.active = true;
      this.openDialogs.add(this);
      this.modal.addEventListener('keydown', leaveToDialog, { capture: true });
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
    // Not left to the dialog's own event, which comes too late for a dialog that opens in this one's place.
    this.onModalHide.emit(true);
  }

  /** What people do to leave the dialog, other than by its own buttons. Unsaved text isn't thrown away unasked. */
  leave(): void {
    if (this.holdsUnsavedText()) this.ask();
    else this.hide();
  }

  isActive(): boolean {
    return this.active;
  }

  ngOnDestroy(): void {
    this.openDialogs.remove(this);
  }

  /** A file choice that is called off inside the dialog says "cancel" too. */
  protected hideOnEscape(event: Event): void {
    if (event.target !== this.modal || !event.cancelable) return;
    event.preventDefault();
    this.leave();
  }

  /** The event comes late: by then the dialog may be open again. */
  protected hideOnClose(): void {
    if (this.modal.open) return;
    // After some Escapes without a press in between, the browser closes the dialog without asking it.
    if (this.active && this.holdsUnsavedText()) {
      this.modal.showModal();
      this.leave();
    } else this.hide();
  }

  /** In Firefox, one Escape may close both the question and this dialog. */
  protected reopen(): void {
    if (this.active && !this.modal.open) this.modal.showModal();
  }

  /** Not a pointer event: with the dialog gone at once, a finger's tap would go on to what lies beneath. */
  protected hideOnOutsideClick(event: MouseEvent): void {
    const { left, right, top, bottom } = this.modal.getBoundingClientRect();
    const { clientX: x, clientY: y } = event;
    const isOutside = x < left || x > right || y < top || y > bottom;
    if (event.target !== this.modal || !isOutside) return;
    // The focus goes back to where it was, not to what was clicked.
    event.preventDefault();
    this.leave();
  }

  private ask(): void {
    this.hasQuestion.set(true);
    this.question()?.show({ allowMultiple: true, autofocus: false });
  }

  private holdsUnsavedText(): boolean {
    // What is on its way needs no keeping.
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

/** A button that closes its dialog and does nothing else. It says "Anulează" where it has no text of its own. */
@Component({
  selector: 'button[closesModal]',
  template: "<ng-content>{{ 'Anulează' | i18n }}</ng-content>",
  imports: [TranslatePipe],
  host: { type: 'button', class: 'ui button', '(click)': 'modal.hide()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ClosesModal {
  protected readonly modal = inject(KvModalComponent);
}

/** What a dialog component imports. */
export const KV_MODAL = [KvModalComponent, KvModalTagsDirective, ClosesModal] as const;
