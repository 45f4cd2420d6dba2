import { computed, effect, Signal, signal, untracked, WritableSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AbstractControl, FormArray, FormGroup, PristineChangeEvent } from '@angular/forms';
import { isEqual } from '@model/ddp/ejson';
import { currentVersions } from '@model/rules/three-way-merge';
import { filter, map, startWith } from 'rxjs';

/** Returns the value of a form or control as a signal, including disabled fields. */
export const formValue = <T>(control: AbstractControl<unknown, T>): Signal<T> =>
  toSignal(
    control.valueChanges.pipe(
      startWith(undefined),
      map(() => control.getRawValue() as T),
    ),
    { requireSync: true },
  );

/** The stored value of a field as the user last knew it (`found`), and now (`latest`). */
interface Stored {
  found?: unknown;
  latest?: unknown;
}
const storedValues = new WeakMap<AbstractControl, WritableSignal<Stored>>();

function storedOf(control: AbstractControl): WritableSignal<Stored> {
  const stored = storedValues.get(control) ?? signal<Stored>({});
  storedValues.set(control, stored);
  return stored;
}

function note(time: keyof Stored, control: AbstractControl, value: unknown): void {
  storedOf(control).update((stored) => ({ ...stored, [time]: value }));
  const parts = control instanceof FormGroup || control instanceof FormArray ? control.controls : {};
  for (const [name, part] of Object.entries(parts)) note(time, part, Object(value)[name]);
}

/** Returns the stored value from which the user's edit started. Undefined if the form follows no record. */
export const valueBeforeEdit = (control: AbstractControl): unknown => storedOf(control)().found;

/** Returns the value that was saved elsewhere while the user was editing the field, or an empty string. */
export function savedMeanwhile(control: AbstractControl): string {
  const { found, latest } = storedOf(control)();
  const isOthers = control.dirty && ![found, control.value].some((own) => (own ?? '') === (latest ?? ''));
  return isOthers && ['string', 'number'].includes(typeof latest) ? String(latest) : '';
}

/**
 * Fills a form from a record, now and after each change of the record, except fields that the user has edited. Call
 * `markSaved` after saving, so that these fields follow the record again.
 */
export function followRecord<T extends object>(form: FormGroup, values: () => T | undefined): void {
  followStored(form, values, (stored) => fill(form, stored as Record<string, unknown>));
}

/** Fills a list from a record, now and after each change of the record, unless the user has edited the list. */
export function followList<T>(
  list: FormArray<FormGroup>,
  stored: () => T[],
  createRows: (stored: T[]) => void,
): void {
  followStored(list, stored, (latest) => {
    if (list.pristine) {
      createRows(latest);
      return note('found', list, latest);
    }
    const found = list.controls.map((row) => storedOf(row)().found);
    currentVersions(found, latest).forEach((entry, at) => note('latest', list.controls[at]!, entry));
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

/** Returns a list's controls as a signal, so that templates also show rows added or removed by code. */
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

/** Call this after saving, so that the saved fields show later changes from the server. */
export function markSaved(control: AbstractControl, saved: unknown): void {
  if (control instanceof FormGroup) {
    for (const [name, part] of Object.entries(control.controls)) markSaved(part, Object(saved)[name]);
  } else {
    note('found', control, saved);
    if (isEqual(control.value, saved)) control.markAsPristine();
  }
}

function fill(group: FormGroup, stored: Record<string, unknown>): void {
  for (const [name, control] of Object.entries(group.controls)) {
    if (!(name in stored)) continue;
    const latest = stored[name];
    if (control instanceof FormGroup) fill(control, Object(latest));
    if (control instanceof FormGroup || control instanceof FormArray) continue;
    if (control.pristine) control.setValue(latest);
    storedOf(control).update(({ found = latest }) => ({ found: control.pristine ? latest : found, latest }));
  }
}
