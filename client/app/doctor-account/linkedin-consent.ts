/*
 * Lets a doctor answer whether the LinkedIn link may be taken over, and lets a doctor who agreed
 * type the link in directly. What is shown follows from the doctor profile of the signed-in user,
 * so no local copy of the answer is kept. An answer or a link goes to the server through the
 * connection, and the view moves on once the changed profile arrives in the account data. The link
 * is sent only when the form is valid.
 */
import { ChangeDetectionStrategy, Component, computed, ElementRef, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { showErrors, textControl } from '@app/kit/form/form-rules';
import { TrimmedInputDirective } from '@app/kit/form/trimmed-input';
import { Toasts } from '@app/kit/toast/toasts';
import { userAction } from '@app/services/user-action';
import { LinkedinRegex } from '@model/tables/limits';

const INVALID = 'Linkul către profilul de LinkedIn nu este valid.';

/**
 * The order of the branches matters. A stored link wins over any answer, then a consent of true
 * shows the link form, and exactly false shows the refusal. The strict comparison with false keeps
 * a consent that is still undefined or null out of the refusal text, so that doctor gets the two
 * buttons.
 */
@Component({
  selector: 'linkedin-consent',
  template: `
    @if (profile()?.social?.linkedInUrl) {
      <p class="injected-linkedin-ignore-message">
        <em
          >Aveți deja setat linkul către profilul dumnveavoastră de LinkedIn. Puteți ignora această știre.</em
        >
      </p>
    } @else if (profile()?.linkedInConsent) {
      <p class="injected-linkedin-consent-message">
        <em
          >Acordul dumneavoastră a fost deja furnizat! Echipa Kelvora va prelua linkul către profilul de
          LinkedIn.<br />
          Dacă doriți, puteți furniza chiar dumneavoastră linkul în secțiunea <b>Editare profil</b> sau
          completând câmpul de mai jos:</em
        >
      </p>
      <form class="ui form" novalidate [formGroup]="form" (ngSubmit)="save()">
        <form-field
          labelInside
          label="Profilul de LinkedIn"
          placeholder="https://…/in/prenume.nume"
          [errors]="{ required: invalid, pattern: invalid }"
        >
          <input
            type="url"
            trimmed
            class="injected-linkedin-input"
            formControlName="linkedInUrl"
            maxlength="100"
          />
        </form-field>
        <button class="ui primary button injected-linkedin-submit" [busy]="updateUrl">Salvează</button>
      </form>
    } @else if (profile()?.linkedInConsent === false) {
      <p class="injected-linkedin-consent-message">
        <em
          >Acordul dumneavoastră a fost deja furnizat! Echipa Kelvora <b>NU</b> va prelua linkul către
          profilul de LinkedIn.</em
        >
      </p>
    } @else {
      <div class="answers">
        <button
          type="button"
          class="ui primary button linkedin-consent yes"
          [disabled]="answer.isBusy()"
          (click)="answer(true)"
        >
          {{ yes() }}
        </button>
        <button
          type="button"
          class="ui button linkedin-consent no"
          [disabled]="answer.isBusy()"
          (click)="answer(false)"
        >
          {{ no() }}
        </button>
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .answers {
      display: flex;
      flex-wrap: wrap;
      gap: 0.5rem;
    }
  `,
  // Disabled for administrators, who see this form in the control panel.
  host: { '[inert]': '!profile()' },
  imports: [BusyDirective, ReactiveFormsModule, FormField, TrimmedInputDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LinkedInConsent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly toasts = inject(Toasts);

  readonly yes = input.required<string>();
  readonly no = input.required<string>();

  /**
   * Makes the module constant reachable from the template, which shows the same text for an empty
   * link and for one that breaks the pattern.
   */
  protected readonly invalid = INVALID;
  /**
   * Undefined while there is no user or the user has no doctor profile; the host element is then
   * inert.
   */
  protected readonly profile = computed(() => this.accounts.user()?.doctorProfile);
  protected readonly form = new FormGroup({
    linkedInUrl: textControl([Validators.required, Validators.pattern(LinkedinRegex)]),
  });

  /**
   * Both buttons run this one action and both are disabled by its busy state, so a second answer
   * can't be clicked while the first is being sent. The user id is asserted because a click needs
   * a profile, and so a user.
   */
  protected readonly answer = userAction(
    (isGiven: boolean) =>
      this.connection.call('updateDoctorLinkedInConsent', this.accounts.userId()!, isGiven),
    'Răspunsul nu a putut fi salvat.',
  );

  protected readonly updateUrl = userAction(async () => {
    const { linkedInUrl } = this.form.getRawValue();
    await this.connection.callWithLatestRecords(
      'updateDoctorLinkedInUrl',
      this.accounts.userId()!,
      linkedInUrl,
    );
    // Reached only after the awaited call has succeeded; a rejection leaves the function before
    // this message.
    this.toasts.success(
      'Linkul către profilul de LinkedIn a fost salvat cu succes.',
      'Profil de LinkedIn salvat!',
      { timeOut: 10_000 },
    );
  }, 'Linkul nu a putut fi salvat.');

  protected save(): void {
    // An invalid form sends nothing. The host element is passed along with the form to show the
    // errors.
    if (this.form.valid) void this.updateUrl();
    else showErrors(this.form, this.element);
  }
}
