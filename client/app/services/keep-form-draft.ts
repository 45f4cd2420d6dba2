import { inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { formValue, markSaved, valueBeforeEdit } from '@app/kit/form/form-value';
import { isSameText } from '@model/rules/same-text';
import { Drafts, keepDraft } from './drafts';

type Texts = Record<string, string | undefined>;

/**
 * Saves the changed fields of a form as a draft, and restores them when the form opens again. With `followRecord`, the
 * form then also shows what was saved elsewhere since the edit. Call `discard` to delete the draft.
 */
export function keepFormDraft(form: FormGroup, key: string, isBeingSent: () => boolean): { discard(): void } {
  const fields = Object.entries(form.controls);
  const drafts = inject(Drafts);
  const { before, ...texts } = drafts.read<Texts & { before: Texts }>(key) ?? {};
  for (const [name, field] of fields) {
    // If the response to a save was lost, the draft still exists although its text is stored.
    const isStored = field.value !== before?.[name] && isSameText(texts[name], field.value);
    if (texts[name] === undefined || isStored) continue;
    field.setValue(texts[name]);
    field.markAsDirty();
    // Compare later changes with the value from which the edit started.
    markSaved(field, before?.[name]);
  }
  if (form.pristine) drafts.remove(key);
  const value = formValue(form);
  return keepDraft(
    () => key,
    () => {
      value();
      if (isBeingSent()) return undefined;
      const changed = fields.filter(([, field]) => field.dirty && field.value !== valueBeforeEdit(field));
      return {
        ...Object.fromEntries(changed.map(([name, field]) => [name, field.value])),
        before: Object.fromEntries(changed.map(([name, field]) => [name, valueBeforeEdit(field)])),
      };
    },
  );
}
