/*
 * Lists the doctors of one variant and lets an administrator add or remove them. Both actions
 * first wait for the doctor's previous change and read the current records, then either save at
 * once or put a question in the store's moveToConfirm. Saving runs through one method, which moves
 * the doctor's own entry first if needed, then changes the variant's list, and records the promise
 * for the next action to wait on.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MedicalTests, Users } from '@app/data/collections';
import { DoctorLine } from '@app/doctor-profile/doctor-line';
import { DoctorSelect } from '@app/doctor-profile/doctor-select';
import { IconButton } from '@app/kit/icon-button';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { optimisticValue } from '@app/services/optimistic-value';
import type { MedicalTest } from '@model/records/medical-test';
import type { User } from '@model/records/user';
import { movedEntry } from '@model/rules/doctor-move';
import { entryFor, isVariantFor } from '@model/rules/offered-tests';
import { CatalogueStore } from './catalogue-store';

@Component({
  selector: 'variant-doctors',
  template: `
    <ul>
      @for (doctor of shown(); track doctor._id) {
        <li>
          <doctor-line [parts]="['category', 'titleCategory']" [doctor]="doctor" />
          @if (store.isEditModeEnabled()) {
            <button
              iconButton="remove"
              title="Șterge doctor"
              [attr.aria-label]="'Șterge doctor ' + (doctor | displayName)"
              [hidden]="store.openForm()"
              (click)="removeDoctor(doctor)"
            ></button>
          }
        </li>
      }
    </ul>
    @if (store.canOpen()) {
      <b>Doctori</b>
      <doctor-select
        [parts]="['titleCategory']"
        [doctors]="store.doctors() ?? []"
        [isLoading]="!store.doctors()"
        (picked)="assignDoctor($event)"
      />
    }
  `,
  styles: `
    :host {
      display: block;
      margin-block: 0.75rem;
    }
    ul {
      margin: 0 0 0.5rem;
      padding: 0;
      list-style: none;
    }
    li {
      display: flex;
      gap: 0.5rem;
      align-items: center;
      padding-block: 0.35rem;
    }
  `,
  imports: [IconButton, DisplayNamePipe, DoctorLine, DoctorSelect],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VariantDoctors {
  protected readonly store = inject(CatalogueStore);

  readonly test = input.required<MedicalTest>();
  readonly at = input.required<number>();

  private readonly variant = computed(() => this.test().variants![this.at()]!);
  /**
   * A variant without a list counts as having no doctors.
   */
  private readonly doctorIds = optimisticValue(
    (): readonly string[] => this.variant().doctorsList ?? [],
    'Lista doctorilor nu a putut fi schimbată.',
  );
  /**
   * The order comes from the store's doctors, not from the variant's list. An id without a loaded
   * doctor is skipped, and nothing is shown until the doctors have loaded.
   */
  protected readonly shown = computed(() =>
    (this.store.doctors() ?? []).filter(({ _id }) => this.doctorIds.value().includes(_id)),
  );

  protected async assignDoctor(doctor: User): Promise<void> {
    const { test, variant, entry } = await this.latestRecords(doctor);
    // Searches all variants of the test, including this one.
    const listing = test.variants?.find(isVariantFor(doctor._id));
    // Removes the id before appending it, so it occurs once: adding a to [a, b] gives [b, a].
    const add = (ids: readonly string[]) => [...ids.filter((id) => id !== doctor._id), doctor._id];
    if (listing) {
      // The doctor is already listed, so confirming changes nothing.
      const confirm = () => {};
      this.store.moveToConfirm.set({
        scenario: 'ALREADY_IN_VARIANT',
        doctor,
        test,
        variant: listing,
        confirm,
      });
    } else if (entry && entry.variant !== variant._id) {
      // The doctor's entry for this test points elsewhere than this variant, so it has to move
      // along with the list. An entry that already names this variant needs no move and goes
      // straight to saving.
      const moved = movedEntry(entry, test, variant);
      const confirm = () =>
        this.confirmDoctorAssignment(doctor._id, add, () =>
          this.store.replaceEntry(doctor._id, test._id, moved),
        );
      this.store.moveToConfirm.set({ scenario: 'ALREADY_IN_DEFAULT', doctor, test, variant, confirm });
    } else this.confirmDoctorAssignment(doctor._id, add);
  }

  protected async removeDoctor(doctor: User): Promise<void> {
    const { test, variant, entry } = await this.latestRecords(doctor);
    const remove = (ids: readonly string[]) => ids.filter((id) => id !== doctor._id);
    // Only an entry that names this variant has to be moved when the doctor leaves it. No target
    // variant is passed here, unlike when assigning.
    if (entry?.variant === variant._id) {
      const moved = movedEntry(entry, test);
      const confirm = () =>
        this.confirmDoctorAssignment(doctor._id, remove, () =>
          this.store.replaceEntry(doctor._id, test._id, moved),
        );
      this.store.moveToConfirm.set({ scenario: 'REMOVED_FROM_VARIANT', doctor, test, variant, confirm });
    } else this.confirmDoctorAssignment(doctor._id, remove);
  }

  /** Returns the records after the previous change of the same doctor has ended. */
  private async latestRecords({ _id }: User) {
    // A failed earlier change is ignored here, so it does not block the next one for this doctor.
    await this.store.latestChanges.get(_id)?.catch(() => undefined);
    // Read from the collection after the wait, because the record may have changed meanwhile.
    const test = MedicalTests.get(this.test()._id)!;
    const entry = entryFor(Users.get(_id)?.doctorProfile?.medicalTests, test);
    return { test, variant: test.variants![this.at()]!, entry };
  }

  private confirmDoctorAssignment(
    doctorId: string,
    change: (doctorIds: readonly string[]) => readonly string[],
    moveEntry?: () => Promise<void>,
  ): void {
    // Taken before any waiting, so the change goes to the variant that was shown at the start even
    // if the inputs change later.
    const [{ _id: testId }, at] = [this.test(), this.at()];
    // The list changes only after the entry has moved; if the move fails, changeDoctors is not
    // called. Without a move, it follows at once. It gets the function rather than a finished
    // list, so the change need not rest on the ids shown here.
    const saving = Promise.resolve(moveEntry?.()).then(() => this.store.changeDoctors(testId, at, change));
    // Set in the same step as the start of the save, so the next action on this doctor finds it.
    this.store.latestChanges.set(doctorId, saving);
    void this.doctorIds.save(change(this.doctorIds.value()), saving);
  }
}
