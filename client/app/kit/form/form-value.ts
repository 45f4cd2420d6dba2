import { computed, effect, Signal, signal, untracked, WritableSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AbstractControl, FormArray, FormGroup, PristineChangeEvent } from '@angular/forms';
import { isEqual } from '@model/ddp/ejson';
import { currentVersions } from '@model/rules/three-way-merge';
import { filter, map, startWith } from 'rxjs';

/** A form's or a control's value as a signal, disabled fields included. */
export const formValue = <T>(control: AbstractControl<unknown, T>): Signal<T> =>
  toSignal(
    control.valueChanges.pipe(
      startWith(undefined),
      map(() => control.getRawValue() as T),
    ),
    { requireSync: true },
  );

/** What is stored of a field: as the user found it, and by now. */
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

/** What somebody else has saved in a field that the user is changing: saving puts the user's own in its place. */
export function savedMeanwhile(control: AbstractControl): string {
  const { found, latest } = storedOf(control)();
  const isOthers = control.dirty && ![found, control.value].some((own) => (own ?? '') === (latest ?? ''));
  return isOthers && ['string', 'number'].includes(typeof latest) ? String(latest) : '';
}

/**
 * Fills a form from a stored record, now and whenever the record changes, but for what the user has changed: there the
 * field tells what somebody else has saved meanwhile. Call `markSaved` once the changes are saved: from then on the
 * record speaks again.
 */
export function followRecord<T extends object>(form: FormGroup, values: () => T | undefined): void {
  followStored(form, values, (stored) => fill(form, stored as Record<string, unknown>));
}

/**
 * The same for a list, of which `fillAnew` makes a row for each entry. It is the user's from the first change on: from
 * then on its fields only tell what somebody else has saved.
 */
export function followList<T>(
  list: FormArray<FormGroup>,
  stored: () => T[],
  fillAnew: (stored: T[]) => void,
): void {
  followStored(list, stored, (latest) => {
    if (list.pristine) {
      fillAnew(latest);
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
    // A list's rows are its owner's to make.
    if (control instanceof FormGroup || control instanceof FormArray) continue;
    if (control.pristine) control.setValue(latest);
    storedOf(control).update(({ found = latest }) => ({ found: control.pristine ? latest : found, latest }));
  }
}
