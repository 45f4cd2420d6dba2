import { computed, linkedSignal, Signal } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { valueOf } from '@app/kit/form/form-value';
import type { User } from '@model/records/user';

/** What administrators have written down about a patient or a doctor. */
export const noteOf = ({ patientProfile, doctorProfile }: User) =>
  patientProfile ? patientProfile.notes : doctorProfile?.onboarding;

/** Says what a colleague has noted since the administrator began to write: saving puts the own note in its place. */
export function colleaguesNote(
  control: FormControl<string | null>,
  stored: () => string | null | undefined,
): Signal<string> {
  const written = valueOf(control);
  const latest = computed(() => stored() ?? '');
  const begunFrom = linkedSignal<{ latest: string; written: string | null }, string>({
    source: () => ({ latest: latest(), written: written() }),
    computation: ({ latest }, before) => (before && control.dirty ? before.value : latest),
  });
  return computed(() => {
    const isOther = latest() !== begunFrom() && latest() !== written();
    return isOther ? `Între timp, un coleg a notat: „${latest()}” Nota ta îi ia locul.` : '';
  });
}
