import { computed, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { formValue } from '@app/kit/form/form-value';
import { Drafts, keepDraft } from './drafts';

/**
 * Keeps what the user has changed in a form until it is sent or given up (`discard`), and puts it back at once where the
 * form opens anew. What the user hasn't touched is as it is stored by then.
 */
export function keepFormDraft(form: FormGroup, key: string, isBeingSent: () => boolean): { discard(): void } {
  for (const [name, text] of Object.entries(inject(Drafts).read(key) ?? {})) {
    const field = form.get(name);
    field?.setValue(text);
    field?.markAsDirty();
  }
  const value = formValue(form);
  const changes = computed(() => {
    value();
    const fields = Object.entries(form.controls).filter(([, { dirty }]) => dirty);
    return Object.fromEntries(fields.map(([name, field]) => [name, field.value]));
  });
  return keepDraft(
    () => key,
    () => (isBeingSent() ? undefined : changes()),
  );
}
