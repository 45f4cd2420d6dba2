import { computed, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { formValue } from '@app/kit/form/form-value';
import { Drafts, keepDraft } from './drafts';

/**
 * Saves the changed fields of a form as a draft, and restores them when the form opens again. Call `discard` to
 * delete the draft.
 */
export function keepFormDraft(form: FormGroup, key: string, isBeingSent: () => boolean): { discard(): void } {
  const initial = form.getRawValue();
  for (const [name, text] of Object.entries(inject(Drafts).read(key) ?? {})) {
    const field = form.get(name);
    field?.setValue(text);
    field?.markAsDirty();
  }
  const value = formValue(form);
  const changes = computed(() => {
    value();
    const fields = Object.entries(form.controls).filter(
      ([name, field]) => field.dirty && field.value !== initial[name],
    );
    return Object.fromEntries(fields.map(([name, field]) => [name, field.value]));
  });
  return keepDraft(
    () => key,
    () => (isBeingSent() ? undefined : changes()),
  );
}
