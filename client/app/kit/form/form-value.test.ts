/*
 * Checks that a form bound to a record signal copies each new record, but keeps a field the user
 * has edited until that edit counts as saved. One form goes through the whole sequence, so each
 * step relies on the state left by the one before.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { followRecord, markSaved, formValue } from './form-value';

test('when a record changes, its open form shows the new values, except in fields that the user has edited', () => {
  const form = new FormGroup({
    city: new FormControl(''),
    name: new FormGroup({ first: new FormControl('') }),
  });
  const record = signal({ city: 'Iași', name: { first: 'Ana' } });
  const value = TestBed.runInInjectionContext(() => {
    followRecord(form, record);
    return formValue(form);
  });
  // Runs the effect that `followRecord` created; until then the form still holds its empty
  // strings.
  TestBed.tick();
  expect(value()).toEqual(record());

  form.controls.name.controls.first.setValue('Anca');
  // `setValue` alone leaves the control pristine, so the next record would overwrite "Anca".
  form.controls.name.controls.first.markAsDirty();
  record.set({ city: 'Cluj', name: { first: 'Ioana' } });
  TestBed.tick();
  expect(value()).toEqual({ city: 'Cluj', name: { first: 'Anca' } });

  // The saved "Anc" differs from the typed "Anca", so the field stays dirty and keeps its text.
  markSaved(form, { city: 'Cluj', name: { first: 'Anc' } });
  TestBed.tick();
  expect(value()).toEqual({ city: 'Cluj', name: { first: 'Anca' } });
  // Now the saved value equals the field's, so it becomes pristine and takes "Ioana" from the
  // unchanged record.
  markSaved(form, value());
  TestBed.tick();
  expect(value()).toEqual(record());
  record.set({ city: 'Cluj', name: { first: 'Anca Maria' } });
  TestBed.tick();
  expect(value()).toEqual(record());
});
