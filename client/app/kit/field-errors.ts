import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  ElementRef,
  inject,
  input,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { NgControl } from '@angular/forms';
import { switchMap } from 'rxjs';

let lastId = 0;

/**
 * Says under a form field what is wrong with it, once the user has been there. It stands on the element
 * that holds the label and the field, and is given a text, already translated, for each rule's error key:
 *
 *     <div class="required field" [fieldErrors]="{ required: 'Câmp obligatoriu' | i18n }">
 */
@Component({
  selector: '[fieldErrors]',
  template: `
    <ng-content />
    <div [id]="id">
      @for (text of shown(); track text) {
        <div class="field-error">{{ text }}</div>
      }
    </div>
  `,
  host: { '[class.error]': 'isWrong()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FieldErrors {
  readonly fieldErrors = input.required<Readonly<Record<string, string>>>();

  private readonly field = contentChild.required(NgControl);
  private readonly event = toSignal(
    toObservable(this.field).pipe(switchMap(({ control }) => control!.events)),
  );

  protected readonly id = `field-errors-${++lastId}`;
  protected readonly isWrong = computed(() => {
    this.event();
    const { invalid, touched } = this.field();
    return !!invalid && !!touched;
  });
  protected readonly shown = computed(() => {
    this.event();
    if (!this.isWrong()) return [];
    return Object.entries(this.fieldErrors())
      .filter(([rule]) => this.field().hasError(rule))
      .map(([, text]) => text);
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      const input = host.querySelector('input, select, textarea');
      input?.setAttribute('aria-describedby', this.id);
      input?.setAttribute('aria-invalid', String(this.isWrong()));
    });
  }
}
