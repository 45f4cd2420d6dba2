/*
 * Shows what one doctor charges for one question: a fee line, then one muted line per offered test
 * when the question names `medicalTests` or `medicalImagistics`. Both parts are computed from the
 * two inputs, and the test lines also follow the live catalogue, so they update when it changes.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { liveQuery } from '@app/data/collection';
import { MedicalTests } from '@app/data/collections';
import type { Question } from '@model/records/question';
import type { User } from '@model/records/user';
import {
  byName,
  entryFor,
  interpretationsFor,
  interpretationWithFee,
  variantFor,
} from '@model/rules/offered-tests';
import { getPriceSettingsForDoctor } from '@model/rules/prices';

@Component({
  selector: 'doctor-terms',
  template: `
    <div>{{ fee() }}</div>
    @for (test of tests(); track $index) {
      <div class="muted">{{ test }}</div>
    }
  `,
  styles: `
    :host {
      display: block;
      white-space: normal;
      overflow-wrap: anywhere;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorTerms {
  readonly question = input.required<Question>();
  readonly doctor = input.required<User>();

  private readonly catalogue = liveQuery(MedicalTests);

  protected readonly fee = computed(() => {
    const prices = getPriceSettingsForDoctor(this.doctor().doctorProfile);
    // An `index` of 0 or a missing one counts as the first question and shows `baseFee`; an
    // `index` of 1 shows `followupFee`.
    return this.question().index
      ? `Follow-up: ${prices?.followupFee} lei`
      : `Prima întrebare: ${prices?.baseFee} lei`;
  });

  protected readonly tests = computed(() => {
    const { medicalTests, medicalImagistics } = this.question();
    // The question's own tests just decide whether the list appears. The filter below uses the
    // doctor's entries, so tests that the question doesn't name are listed too.
    if (!medicalTests?.length && !medicalImagistics?.length) return [];
    const { _id, doctorProfile } = this.doctor();
    return this.catalogue()
      .filter((test) => entryFor(doctorProfile?.medicalTests, test))
      .map((test) => {
        // `toSorted` returns a new array, so the one from `interpretationsFor` keeps its order.
        const ways = interpretationsFor(test, _id).toSorted(byName).map(interpretationWithFee);
        return `${test.name?.ro} - ${variantFor(test, _id)?.name || 'Default'}: ${ways.join(', ')}`;
      });
  });
}
