import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  AfterContentChecked,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  ElementRef,
  inject,
  input,
  signal,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { AbstractControl, NgControl, Validators } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { EMPTY, switchMap } from 'rxjs';
import { normalizePhone } from '@model/rules/normalize-phone';
import { usualErrors } from './form-rules';
import { savedMeanwhile } from './form-value';
import { stillWhilePressed } from './still-while-pressed';

/** Not every browser lets a text area grow with its text by itself. */
const GROW_BY_THEMSELVES = globalThis.CSS?.supports?.('field-sizing', 'content') ?? true;

let lastId = 0;

/**
 * A field of a form. What people read stands on it, already translated; the control inside says how it works.
 * Label, hint and errors reach screen readers too, and a required field bears its mark by itself.
 *
 *     <form-field icon="lock" [label]="'Parolă' | i18n">
 *       <input type="password" formControlName="password" autocomplete="new-password" />
 *     </form-field>
 */
@Component({
  selector: 'form-field',
  template: `
    @if (label()) {
      <label [for]="inputId()" [class.visually-hidden]="labelInside()">{{ label() }}</label>
    }
    @if (icon()) {
      <div class="ui left icon input">
        <i class="{{ icon() }} icon" aria-hidden="true"></i>
        <ng-container [ngTemplateOutlet]="content" />
      </div>
    } @else if (unit()) {
      <div class="ui right labeled input">
        <ng-container [ngTemplateOutlet]="content" />
        <div class="ui basic label">{{ unit() }}</div>
      </div>
    } @else {
      <ng-container [ngTemplateOutlet]="content" />
    }
    <ng-template #content><ng-content /></ng-template>
    <!--
      A mistake is read out when the field is left, not while it is being corrected. After a refused submit only the one
      that takes the focus is, not all at once.
    -->
    <div [id]="notesId" [attr.aria-live]="isTypedIn() && !(isTyping() && isWrong()) ? 'polite' : null">
      @if (limit()) {
        <small class="counter muted" translate="no" aria-hidden="true">{{ length() }}/{{ limit() }}</small>
      }
      @if (hint()) {
        <small class="muted">{{ hint() }}</small>
      }
      @if (savedMeanwhile(); as text) {
        <small class="others">
          {{ 'Între timp s-a salvat aici altceva:' | i18n }} „{{ text }}”
          {{ 'Ce salvezi tu îi ia locul.' | i18n }}
        </small>
      }
      <!-- What comes anew is read out. -->
      @for (state of [isTyping()]; track state) {
        @for (text of errorTexts(); track text) {
          <div class="field-error">{{ text }}</div>
        }
      }
    </div>
  `,
  imports: [NgTemplateOutlet, TranslatePipe],
  styles: `
    :host {
      display: block;
    }
    small {
      display: block;
      margin-top: 0.35rem;
    }
    .others {
      color: var(--warning);
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
    div:has(> .counter) {
      display: flow-root;
    }
    .counter {
      float: right;
      margin-left: 0.5rem;
    }
  `,
  host: {
    class: 'field',
    '[class.required]': 'isRequired()',
    '[class.error]': 'isWrong()',
    '(change)': 'take($event)',
    '(input)': 'read($event)',
    '(focusout)': 'isTyping.set(false)',
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FormField implements AfterContentChecked {
  readonly label = input('');
  /** The label stands in the empty field only, not above it. */
  readonly labelInside = input(false, { transform: booleanAttribute });
  /** What the empty field shows; where none is given, the label. */
  readonly placeholder = input<string>();
  /** The icon's name. */
  readonly icon = input('');
  /** Stands behind a number. */
  readonly unit = input('');
  readonly hint = input('');
  /** As many characters may be written; those that are there are counted. */
  readonly limit = input<number>();
  /**
   * What the field says when a rule is broken, by the rule's error key, where the usual text won't do. Null: the
   * field turns red and says nothing.
   */
  readonly errors = input<Readonly<Record<string, string>> | null>({});
  /** Marks what is wrong from the start, or once the user has changed it. Otherwise that waits until they have left. */
  readonly errorsAtOnce = input(false, {
    transform: (value: unknown) => (value === 'changed' ? value : booleanAttribute(value)),
  });

  private readonly translate = inject(TranslateService);
  private readonly field = contentChild(NgControl);
  private readonly current = signal<AbstractControl | null>(null);
  private readonly event = toSignal(
    toObservable(this.current).pipe(switchMap((control) => control?.events ?? EMPTY)),
  );
  /** The control, told anew with each of its events. */
  protected readonly control = computed(
    () => {
      this.event();
      return this.current();
    },
    { equal: () => false },
  );

  protected readonly isTypedIn = signal(false);
  protected readonly isTyping = signal(false);
  protected readonly inputId = signal(`field-${++lastId}`);
  protected readonly notesId = `field-notes-${lastId}`;
  protected readonly length = computed(() => this.control()?.value?.length ?? 0);
  protected readonly isRequired = computed(() => !!this.control()?.hasValidator(Validators.required));
  protected readonly isWrong = stillWhilePressed(() => {
    const control = this.control();
    const atOnce = this.errorsAtOnce();
    return !!control?.invalid && (atOnce === 'changed' ? control.dirty : control.touched || atOnce);
  });
  protected readonly savedMeanwhile = computed(() => {
    const control = this.control();
    return control ? savedMeanwhile(control) : '';
  });
  protected readonly errorTexts = computed(() => {
    const control = this.control();
    const texts = this.errors();
    if (!texts || !control || !this.isWrong() || (control.untouched && control.pristine)) return [];
    const usualTexts = usualErrors(this.translate);
    return Object.keys(control.errors ?? {})
      .map((rule) => texts[rule] ?? usualTexts[rule])
      .filter(Boolean);
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      const input = host.querySelector<HTMLInputElement>('input, select, textarea');
      if (!input) return;
      if (input.id) this.inputId.set(input.id);
      else input.id = this.inputId();
      // Browsers and password managers know a field again by its name.
      input.name ||= this.field()?.path?.join('.') ?? '';
      // A searchable select shows its placeholder itself.
      if (!input.matches('[role=combobox]')) input.placeholder = this.placeholder() ?? this.label();
      if (this.limit()) input.setAttribute('maxlength', String(this.limit()));
      input.setAttribute('aria-describedby', this.notesId);
      input.setAttribute('aria-invalid', String(this.isWrong()));
      input.setAttribute('aria-required', String(this.isRequired()));
    });
    afterRenderEffect(() => {
      if (!this.errorTexts().length) return;
      // What this field says may have pushed the next one, which has the focus by now, out of sight.
      const { activeElement: active } = document;
      if (!host.contains(active) && host.closest('form')?.contains(active))
        active!.scrollIntoView?.({ block: 'nearest' });
    });
    if (GROW_BY_THEMSELVES) return;
    afterRenderEffect(() => {
      this.control();
      const area = host.querySelector('textarea');
      if (!area) return;
      if (!area.value) area.style.height = '';
      if (area.scrollHeight > area.clientHeight)
        area.style.height = `${area.scrollHeight + area.offsetHeight - area.clientHeight}px`;
    });
  }

  protected take({ target }: Event): void {
    const control = this.control();
    // Some password managers fill a field without the event that tells its text.
    const { type, value } = target as HTMLInputElement;
    const isText = /^(text|textarea|email|tel|password)$/.test(type);
    if (isText && control && String(control.value ?? '') !== value)
      target!.dispatchEvent(new Event('input', { bubbles: true }));
    // A ticked box need not be left first.
    control?.markAsTouched();
    this.isTyping.set(false);
  }

  /** People and browsers write phone numbers and addresses in more ways than the rules allow. */
  protected read({ target }: Event): void {
    this.isTypedIn.set(true);
    this.isTyping.set(true);
    const { type, value } = target as HTMLInputElement;
    const tidy = type === 'tel' ? normalizePhone(value) : type === 'email' ? value.trim() : value;
    if (tidy !== value) this.control()?.setValue(tidy);
  }

  /** With a new form the same field gets another control. */
  ngAfterContentChecked(): void {
    this.current.set(this.field()?.control ?? null);
  }
}
