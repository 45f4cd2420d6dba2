/*
 * Finds the doctor to show for a question, either one of the fixed entries or a real doctor from
 * `DoctorPreviews`.
 */
import { inject, linkedSignal, Signal } from '@angular/core';
import { DoctorPreviews } from '@app/services/doctor-previews';
import type { UserPreview } from '@model/contract/conversations';
import type { Question } from '@model/records/question';
import { doctorOf } from '@model/rules/question-doctors';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '@model/tables/pseudo-doctors';

/** Entries such as "first available doctor", shown instead of a doctor's name. */
const pseudoDoctors = new Map(
  (
    [
      [autoDoctor, 'Nu cunoști specialitatea', 'Îți căutăm noi medicul potrivit'],
      [interpretMedicalTestDoctor, 'Interpretare analize', 'Îți căutăm noi medicul potrivit'],
      [dynamicDoctor, 'Primul doctor disponibil', 'Răspuns rapid de la primul doctor disponibil'],
    ] as const
  ).map(([{ _id, doctorProfile }, prefix, category]): [string, UserPreview] => {
    // The label goes into `prefix` and both names stay empty, so templates that join prefix and
    // names print just the label. The explanation takes the place of the specialty.
    const { profilePicture } = doctorProfile;
    return [_id, { _id, doctorProfile: { profilePicture, prefix, firstName: '', lastName: '', category } }];
  }),
);

/** The doctor shown to the patient. While a new doctor is loading, the previous doctor stays visible. */
export function doctorPreview(question: () => Question | undefined): Signal<UserPreview | undefined> {
  const previews = inject(DoctorPreviews);
  return linkedSignal<UserPreview | undefined, UserPreview | undefined>({
    source: () => {
      const asked = question();
      const id = asked && doctorOf(asked);
      // The fixed entries are looked up first, so their ids are not passed to `previews`. Reading
      // the preview signal inside `source` makes the result update when the doctor arrives.
      return id ? (pseudoDoctors.get(id) ?? previews.of(id)()) : undefined;
    },
    // The previous doctor also stays if the question itself becomes undefined. Before the first
    // doctor arrives, the value is undefined.
    computation: (preview, before) => preview ?? before?.value,
  });
}
