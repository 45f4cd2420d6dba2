import { computed, effect, inject, linkedSignal, Signal, signal, untracked } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import type { UserPreview } from '@model/contract/conversations';
import type { Question } from '@model/records/question';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '@model/tables/pseudo-doctors';

/** Shown until a doctor has the question. */
const pseudoDoctors = new Map(
  (
    [
      [autoDoctor, 'Nu cunoști specialitatea', 'Îți căutăm noi medicul potrivit'],
      [interpretMedicalTestDoctor, 'Interpretare analize', 'Îți căutăm noi medicul potrivit'],
      [dynamicDoctor, 'Primul doctor disponibil', 'Răspuns rapid de la primul doctor disponibil'],
    ] as const
  ).map(([{ _id, doctorProfile }, prefix, category]): [string, UserPreview] => {
    const { profilePicture } = doctorProfile;
    return [_id, { _id, doctorProfile: { profilePicture, prefix, firstName: '', lastName: '', category } }];
  }),
);

/** Of a question that several doctors may take, nobody is its doctor before the first answer. */
function doctorOf({ answers, assignedDoctors, chosenDoctor }: Question): string | undefined {
  const assigned = chosenDoctor === dynamicDoctor._id ? undefined : assignedDoctors?.[0];
  return answers?.[0]?.doctorId ?? assigned?.doctorId ?? chosenDoctor;
}

/** Whom a patient sees behind the question. The one before stays until the platform has told of the next. */
export function doctorPreview(question: () => Question | undefined): Signal<UserPreview | undefined> {
  const connection = inject(PlatformConnection);
  const loaded = signal<UserPreview | undefined>(undefined);
  const doctorId = computed(() => {
    const asked = question();
    return asked && doctorOf(asked);
  });
  effect(() => {
    const id = doctorId();
    // Each new connection asks again for what the last one could not tell.
    if (!id || pseudoDoctors.has(id) || !connection.session() || untracked(loaded)?._id === id) return;
    connection.call('getDoctorUserPreview', id).then(
      (preview) => id === doctorId() && loaded.set(preview),
      () => undefined,
    );
  });
  return linkedSignal<UserPreview | undefined, UserPreview | undefined>({
    source: () => pseudoDoctors.get(doctorId() ?? '') ?? loaded(),
    computation: (preview, before) => preview ?? before?.value,
  });
}
