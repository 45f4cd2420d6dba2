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

const SUPPORTS_FIELD_SIZING = globalThis.CSS?.supports?.('field-sizing', 'content') ?? true;

let lastId = 0;

/**
 * Adds a label, a hint and error messages to the form control in its content, also for screen readers. The texts have to
 * be translated.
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
      Screen readers announce errors after typing, not during typing. A failed submit must not announce the errors of
      all fields at once.
    -->
    <div [id]="notesId" [attr.aria-live]="isTypedIn() && !(isTyping() && isWrong()) ? 'polite' : null">
      @if (limit()) {
        <small class="counter muted" translate="no" aria-hidden="true">{{ length() }}/{{ limit() }}</small>
      }
      @if (shownHint(); as text) {
        <small class="muted">{{ text }}</small>
      }
      @if (savedMeanwhile(); as text) {
        <small class="others">
          {{ 'Între timp s-a salvat aici altceva:' | i18n }} „{{ text }}”
          {{ 'Contează ce scrii tu.' | i18n }}
        </small>
      }
      @if (limit() && length() >= limit()! && !isTyping()) {
        <div class="visually-hidden">{{ 'Ai atins limita de caractere' | i18n }}.</div>
      }
      <!-- Creates the errors again after typing, so that screen readers announce them. -->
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
    .others:focus {
      outline: var(--focus);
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
  /** Hides the label, except for screen readers. */
  readonly labelInside = input(false, { transform: booleanAttribute });
  /** Default: the label. */
  readonly placeholder = input<string>();
  readonly icon = input('');
  readonly unit = input('');
  readonly hint = input('');
  /** The maximum number of characters. Also shows a character count. */
  readonly limit = input<number>();
  /** Error messages by key, instead of the defaults. If null, the field turns red without a message. */
  readonly errors = input<Readonly<Record<string, string>> | null>({});
  /** When errors turn the field red: immediately if true, after an edit if `changed`, else on leaving or submitting. */
  readonly errorsAtOnce = input(false, {
    transform: (value: unknown) => (value === 'changed' ? value : booleanAttribute(value)),
  });

  private readonly translate = inject(TranslateService);
  private readonly field = contentChild(NgControl);
  private readonly current = signal<AbstractControl | null>(null);
  private readonly event = toSignal(
    toObservable(this.current).pipe(switchMap((control) => control?.events ?? EMPTY)),
  );
  /** Also notifies dependent signals when the control stays the same but its value or state changes. */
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
  protected readonly shownHint = stillWhilePressed(this.hint);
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
      // Browsers and password managers use the name to fill in the field.
      input.name ||= this.field()?.path?.join('.') ?? '';
      // A searchable select has its own placeholder.
      if (!input.matches('[role=combobox]')) input.placeholder = this.placeholder() ?? this.label();
      if (this.limit()) input.setAttribute('maxlength', String(this.limit()));
      // The input of a searchable select is empty, so screen readers get the chosen options as its description.
      const choice = host.querySelector('.ng-value-container');
      if (choice) choice.id = `${this.notesId}-choice`;
      input.setAttribute('aria-describedby', choice ? `${choice.id} ${this.notesId}` : this.notesId);
      input.setAttribute('aria-invalid', String(this.isWrong()));
      input.setAttribute('aria-required', String(this.isRequired()));
    });
    afterRenderEffect(() => {
      if (!this.errorTexts().length) return;
      // The new error message may have pushed the focused field off the screen.
      const { activeElement: active } = document;
      if (!host.contains(active) && host.closest('form')?.contains(active))
        active!.scrollIntoView?.({ block: 'nearest' });
    });
    if (SUPPORTS_FIELD_SIZING) return;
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
    // Some password managers fill in a field without an `input` event.
    const { type, value } = target as HTMLInputElement;
    const isText = /^(text|textarea|email|tel|password)$/.test(type);
    if (isText && control && String(control.value ?? '') !== value)
      target!.dispatchEvent(new Event('input', { bubbles: true }));
    control?.markAsTouched();
    this.isTyping.set(false);
  }

  protected read({ target }: Event): void {
    this.isTypedIn.set(true);
    this.isTyping.set(true);
    const { type, value } = target as HTMLInputElement;
    const tidy = type === 'tel' ? normalizePhone(value) : type === 'email' ? value.trim() : value;
    if (tidy !== value) this.control()?.setValue(tidy);
  }

  /** Reads the control again, because the form may have been replaced. */
  ngAfterContentChecked(): void {
    this.current.set(this.field()?.control ?? null);
  }
}
