import { computed, effect, Signal, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AbstractControl, FormArray, FormGroup, PristineChangeEvent } from '@angular/forms';
import { isEqual } from '@model/ddp/ejson';
import { filter, map, startWith } from 'rxjs';

/** A form's or a control's value as a signal, disabled fields included. */
export const valueOf = <T>(control: AbstractControl<unknown, T>): Signal<T> =>
  toSignal(
    control.valueChanges.pipe(
      startWith(undefined),
      map(() => control.getRawValue() as T),
    ),
    { requireSync: true },
  );

/**
 * Fills a form from a stored record, now and whenever the record changes, but for what the user has changed. Call
 * `markSaved` once that is saved: from then on the record speaks again.
 */
export function followRecord<T extends object>(form: FormGroup, values: () => T | undefined): void {
  followStored(form, values, (stored) => fill(form, stored as Record<string, unknown>));
}

/** The same for a list, which `fillAnew` makes of what is stored. It is the user's from the first change on. */
export function followList<T>(list: FormArray, stored: () => T, fillAnew: (stored: T) => void): void {
  followStored(list, stored, (latest) => {
    if (list.pristine) fillAnew(latest);
  });
}

function followStored<T>(
  form: AbstractControl,
  values: () => T | undefined,
  takeOver: (stored: T) => void,
): void {
  const isGivenBack = filter((event) => event instanceof PristineChangeEvent && event.pristine);
  const givenBack = toSignal(form.events.pipe(isGivenBack));
  effect(() => {
    givenBack();
    const stored = values();
    if (stored) untracked(() => takeOver(stored));
  });
}

/** The parts of a list, for a template: it draws those that come and go without a press, too. */
export function partsOf<T extends AbstractControl>(
  list: () => { controls: T[] } & FormArray,
): Signal<readonly T[]> {
  const changes = signal(0);
  effect((onCleanup) => {
    const watch = list().valueChanges.subscribe(() => changes.update((count) => count + 1));
    onCleanup(() => watch.unsubscribe());
  });
  return computed(() => {
    changes();
    return [...list().controls];
  });
}

/** Gives back to the record what was saved of a form. What the user has typed since then stays. */
export function markSaved(control: AbstractControl, saved: unknown): void {
  if (control instanceof FormGroup) {
    for (const [name, part] of Object.entries(control.controls)) markSaved(part, Object(saved)[name]);
  } else if (isEqual(control.value, saved)) control.markAsPristine();
}

function fill(group: FormGroup, stored: Record<string, unknown>): void {
  for (const [name, control] of Object.entries(group.controls)) {
    if (!(name in stored)) continue;
    if (control instanceof FormGroup) fill(control, Object(stored[name]));
    // A list's rows are its owner's to make.
    else if (control.pristine && !(control instanceof FormArray)) control.setValue(stored[name]);
  }
}
