/*
 * Shows the page on which a doctor edits the settings of the virtual practice.
 * `PracticeSettingsStore` holds the form and decides whether the page may be left; this component
 * passes both on to the template and the browser. It also supplies the template's fixed texts and
 * links, and copies the practice's link to the clipboard.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { MailLink } from '@app/kit/mail-link';
import { BusyDirective } from '@app/kit/busy';
import { BackBar } from '@app/kit/back-bar';
import { clipboard } from '@app/kit/clipboard';
import { HelpButton } from '@app/kit/help-button';
import { FormField } from '@app/kit/form/form-field';
import { NumberFieldDirective } from '@app/kit/form/number-field';
import { OpensInPlace } from '@app/kit/form/opens-in-place';
import { TrimmedInputDirective } from '@app/kit/form/trimmed-input';
import { Loader } from '@app/kit/loader';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { absoluteUrl, GENERAL_EMAIL, publicSettings, publicSiteUrl } from '@model/deployment';
import { PracticeDiscountCodes } from './practice-discount-codes';
import { practiceErrors } from './practice-errors';
import { PracticeSettingsStore } from './practice-settings-store';
import { PracticeTariffs } from './practice-tariffs';

/**
 * Providing the store here gives each instance of the page its own, which is destroyed with the
 * page. Child components such as `PracticeDiscountCodes` inject this same instance and so work on
 * the same form.
 */
@Component({
  selector: 'doctor-virtual-practice-settings',
  templateUrl: './doctor-virtual-practice-settings.html',
  styleUrl: './practice-settings.css',
  providers: [PracticeSettingsStore],
  imports: [
    MailLink,
    BusyDirective,
    ReactiveFormsModule,
    RouterLink,
    BackBar,
    HelpButton,
    FormField,
    Loader,
    NumberFieldDirective,
    OpensInPlace,
    SystemBrowserDirective,
    TrimmedInputDirective,
    PracticeTariffs,
    PracticeDiscountCodes,
  ],
  host: { '(window:beforeunload)': 'askBeforeUnload($event)' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorVirtualPracticeSettingsComponent {
  private readonly copyToClipboard = clipboard();
  protected readonly store = inject(PracticeSettingsStore);

  protected readonly form = this.store.form;
  protected readonly errors = practiceErrors;
  protected readonly contactEmail = GENERAL_EMAIL;
  /**
   * The public site's page steps in only if the setting is null or undefined.
   */
  protected readonly videos = [
    { name: 'Tutorial', url: publicSettings.practiceTutorialUrl ?? publicSiteUrl('cabinet-virtual') },
    { name: 'Exemple', url: publicSettings.practiceExamplesUrl ?? publicSiteUrl('cabinet-virtual/exemple') },
  ];
  /**
   * `as const` keeps the names as the literal types 'phoneCall' and 'videoCall' instead of plain
   * strings.
   */
  protected readonly consultations = [
    {
      name: 'phoneCall',
      question: 'Vrei să primești cereri de consultații telefonice?',
      duration: 'Durată consultație telefonică',
    },
    {
      name: 'videoCall',
      question: 'Vrei să primești cereri de consultații video?',
      duration: 'Durată consultație video',
    },
  ] as const;

  /**
   * An arrow function keeps `this` even if it is called apart from the component.
   */
  readonly canDeactivate = () => this.store.mayLeave();

  protected askBeforeUnload(event: Event): void {
    // Cancelling the event makes the browser ask for confirmation before it closes or reloads the
    // page. Once the store is done, the page closes without a question.
    if (!this.store.isDone()) event.preventDefault();
  }

  /** Copies the link with the username as entered in the form, even if it isn't saved yet. */
  protected copyLinkToClipboard(): void {
    // The raw value includes disabled controls, so the username is found even while its field is
    // disabled. An empty username copies nothing, because the link would name no practice.
    const { username } = this.form.getRawValue();
    const link = absoluteUrl(`dr/${username}`);
    if (username) void this.copyToClipboard(link, link, 'Ai copiat în clipboard');
  }
}
