/*
 * Lets doctors manage the medical tests they offer. The tests in the doctor's profile are combined
 * with the live catalogue to give two lists: those already chosen and those that can still be
 * added. One signal records what the form was opened for, and both the edited test and the form's
 * visibility are derived from it.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { liveQuery } from '@app/data/collection';
import { MedicalTests } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { MailLink } from '@app/kit/mail-link';
import { BackBar } from '@app/kit/back-bar';
import { Loader } from '@app/kit/loader';
import { ownDoctorProfile } from '@app/services/own-doctor';
import { chosenTests, testsToChoose } from '@model/rules/offered-tests';
import { SupportedInterpretationTypes } from '@model/tables/interpretations';
import { OfferedTestCard } from './offered-test-card';
import { OfferedTestForm } from './offered-test-form';

@Component({
  selector: 'doctor-edit-medical-tests',
  templateUrl: './doctor-edit-medical-tests.html',
  styles: `
    @media (min-width: 768px) {
      .foot-bar {
        justify-content: center;
      }
    }
  `,
  imports: [MailLink, BackBar, Loader, OfferedTestCard, OfferedTestForm],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorEditMedicalTestsComponent {
  private readonly accounts = inject(Accounts);

  private readonly profile = ownDoctorProfile();
  /**
   * Undefined until the profile has loaded; the derived lists below pass that on to the rules they
   * call.
   */
  private readonly entries = computed(() => this.profile()?.medicalTests);
  private readonly subscription = subscribeTo('medical-tests');
  private readonly catalogue = liveQuery(MedicalTests);

  /**
   * Both sources are needed, because the lists join the profile's entries with the catalogue.
   * Either one alone would give incomplete lists.
   */
  protected readonly isReady = computed(() => !!this.profile() && this.subscription.ready());
  protected readonly supportedMedicalTests = computed(() => chosenTests(this.entries(), this.catalogue()));
  protected readonly notSelectedMedicalTests = computed(() =>
    testsToChoose(this.accounts.userId()!, this.entries(), this.catalogue()),
  );
  /** Without a `testId`, the form adds a medical test. */
  protected readonly opened = signal<{ testId?: string } | undefined>(undefined);
  /**
   * Finds nothing when the form is closed or is adding a test, since no id is given to match.
   */
  protected readonly edited = computed(() =>
    this.supportedMedicalTests().find(({ test }) => test._id === this.opened()?.testId),
  );
  /** The form closes if the edited test is removed on another device. */
  protected readonly isFormOpen = computed(
    () => !!this.opened() && (!this.opened()!.testId || !!this.edited()),
  );

  /**
   * Exposes the imported table to the template.
   */
  protected readonly allInterpretationTypes = SupportedInterpretationTypes;
}
