/*
 * The page of the medical test catalogue. It provides the store, so the components inside it share
 * one edit mode and one open form, and that state ends with the page. It handles the names of the
 * tests itself, and both ways of saving them lead to the store's `saveTest`, without an id for a
 * new test.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { OpensInPlace } from '@app/kit/form/opens-in-place';
import { KvSwitchDirective } from '@app/kit/switch';
import type { BilingualText } from '@model/records/medical-test';
import { CatalogueStore } from './catalogue-store';
import { MedicalTestDoctorAssignmentConfirmationComponent } from './doctor-assignment-confirmation';
import { NameForm } from './name-form';
import { TestRow } from './test-row';

@Component({
  selector: 'medical-tests-admin',
  templateUrl: './medical-tests-admin.html',
  styleUrls: ['./edited.css', './medical-tests-admin.css'],
  imports: [
    KvSwitchDirective,
    MedicalTestDoctorAssignmentConfirmationComponent,
    NameForm,
    OpensInPlace,
    TestRow,
  ],
  providers: [CatalogueStore],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class MedicalTestsAdminComponent {
  protected readonly store = inject(CatalogueStore);

  /**
   * `as const` makes this a pair, which the `labels` input of the name form requires. Romanian
   * comes first, then English.
   */
  protected readonly labels = ['Tip analiză în română', 'Medical test in English'] as const;
  protected readonly placeholders = ['Ex: RMN', 'E.g. MRI'] as const;

  /**
   * Holds at most one test, as a list for the template. It is empty while the tests load or when
   * the open form is of another kind.
   */
  protected readonly editedTests = computed(() => {
    const form = this.store.openForm();
    return (this.store.medicalTests() ?? []).filter(
      ({ _id }) => form?.kind === 'test' && form.testId === _id,
    );
  });
  protected readonly addTest = (name: BilingualText) => this.store.saveTest(name);
  /**
   * The form hands over only the name, so the id comes from the test being edited.
   */
  protected readonly saveTest = (name: BilingualText) =>
    this.store.saveTest(name, this.editedTests()[0]?._id);
}
