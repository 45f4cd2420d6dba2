/*
 * Registers a new doctor from one form that holds both the login credentials and the profile.
 * `signup` validates the form, hands the account creation to `accounts.signUp`, moves
 * `signupStage` to 'success' and opens the profile page three seconds later. `profile` turns the
 * form's values into the record that the server receives. Validation failures and refusals both
 * end up in `error`, which the next edit of the form clears.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, ValidatorFn, Validators } from '@angular/forms';
import { Router, RouterLink } from '@angular/router';
import { currentTime } from '@app/data/clock';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import {
  emailAddress,
  equalTo,
  passwordLength,
  phoneNumber,
  showErrors,
  textControl,
  wholeNumber,
} from '@app/kit/form/form-rules';
import { matchesOption } from '@app/kit/form/matches-option';
import { TrimmedInputDirective } from '@app/kit/form/trimmed-input';
import { PictureEditorComponent } from '@app/kit/picture-editor/picture-editor';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { HelpersService } from '@app/services/helpers.service';
import type { NewDoctorProfile } from '@model/contract/doctor-signup';
import { userAction } from '@app/services/user-action';
import { publicSiteUrl } from '@model/deployment';
import type { PictureReference } from '@model/records/picture';
import { hashPassword } from '@model/rules/credentials';
import { LinkedinRegex, WebsiteRegex } from '@model/tables/limits';
import { TitleCategories } from '@model/tables/prices';
import { DoctorCategories } from '@model/tables/specialties';
import { NgSelectComponent } from '@ng-select/ng-select';
import { timer } from 'rxjs';
import { FormError } from './form-error';
import { PasswordRecoveryComponent } from './password-recovery';
import { duplicateEmailError, reasonOf } from './refused-address';

/**
 * Milliseconds between the success stage and the opening of the profile page.
 */
const TIME_TO_READ = 3000;

const { required } = Validators;
/**
 * Makes a control whose empty value is null, for fields that may stay blank and for the category
 * before a choice is made. `profile` passes that null on unchanged, so a skipped field reaches the
 * server as null.
 */
const untyped = (...rules: ValidatorFn[]) => new FormControl<string | null>(null, rules);

@Component({
  selector: 'doctor-signup',
  templateUrl: './doctor-signup.html',
  styleUrl: './doctor-signup.css',
  imports: [
    BusyDirective,
    ReactiveFormsModule,
    RouterLink,
    NgSelectComponent,
    TranslatePipe,
    FormField,
    FormError,
    PictureEditorComponent,
    PasswordRecoveryComponent,
    TrimmedInputDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorSignupComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);
  private readonly translate = inject(TranslateService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly titleCategories = TitleCategories.map(({ id }) => id);
  /**
   * `name` stays as it is in the table, because `profile` looks the chosen category up there with
   * `indexOf`; only `label` is translated.
   */
  protected readonly categories = computed(() =>
    DoctorCategories.map((name) => ({ name, label: this.translate.instant(name) })),
  );
  protected readonly matchesOption = matchesOption;
  protected readonly termsUrl = publicSiteUrl('terms-and-conditions.html');
  protected readonly privacyUrl = publicSiteUrl('privacy-policy.html');
  protected readonly duplicateEmailError = duplicateEmailError;

  /**
   * Goes from 'form' to 'success' once; nothing in this class moves it back.
   */
  protected readonly signupStage = signal<'form' | 'success'>('form');
  protected readonly error = signal('');

  /**
   * Kept outside the group because `equalTo` needs the control itself, and the group doesn't exist
   * yet while its controls are being created. It must be declared before `doctorProfileForm`,
   * since fields are initialized in order.
   */
  private readonly email = textControl([required, emailAddress]);
  /**
   * The upper bound for `graduationYear` is read from the clock once, when the component is
   * created. `termsAgreement` must be true for the form to be valid, while `marketingAgreement`
   * may stay false and is sent separately from the profile.
   */
  protected readonly doctorProfileForm = new FormGroup({
    email: this.email,
    confirmEmail: textControl([required, equalTo(this.email)]),
    password: textControl([required, passwordLength]),
    profilePicture: new FormControl<PictureReference | null>(null),
    firstName: textControl(required),
    lastName: textControl(required),
    location: textControl(required),
    phone: textControl([required, phoneNumber]),
    titleCategory: textControl(required),
    category: untyped(required),
    experience: untyped(wholeNumber(100)),
    workplace: untyped(),
    linkedInUrl: untyped(Validators.pattern(LinkedinRegex)),
    personalWebsiteUrl: untyped(Validators.pattern(WebsiteRegex)),
    university: untyped(),
    graduationYear: untyped(wholeNumber(currentTime().getFullYear())),
    marketingAgreement: new FormControl(false, { nonNullable: true }),
    termsAgreement: new FormControl(false, { nonNullable: true, validators: Validators.requiredTrue }),
  });

  constructor() {
    inject(HelpersService).setMetaTags('Înregistrare doctor | Kelvora', 'Creează un cont nou pe Kelvora');
    // A message describes the last attempt, so any edit removes it. `takeUntilDestroyed` needs no
    // argument here, because a constructor runs in an injection context.
    this.doctorProfileForm.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.error.set(''));
  }

  protected readonly signup = userAction(
    async () => {
      // The general message is set here in addition to the errors that `showErrors` handles for
      // the separate fields. Nothing is sent until the form is valid.
      if (this.doctorProfileForm.invalid) {
        this.error.set('Există erori în formular');
        return showErrors(this.doctorProfileForm, this.element);
      }
      const { email, password, marketingAgreement } = this.doctorProfileForm.getRawValue();
      // The creation is passed as a function, so `signUp` decides when it runs, and `profile()`
      // reads the form at that moment. The second argument holds the credentials for the new
      // account, with the password hashed.
      await this.accounts.signUp(
        () => this.connection.call('createDoctorUser', email, password, this.profile(), marketingAgreement),
        { user: { email }, password: hashPassword(password) },
      );
      this.signupStage.set('success');
      // The subscription ends with the component: a user who leaves within the three seconds isn't
      // pulled to the profile page. `destroyRef` is passed explicitly, because code after an
      // `await` is no longer in an injection context.
      timer(TIME_TO_READ)
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe(() => this.router.navigateByUrl('/profile/overview'));
    },
    (error) => this.error.set(reasonOf(error)),
  );

  /**
   * Combines the form's values with starting values for everything that the form doesn't ask for,
   * such as zero counters, empty `feeTransfers` and null dates. `specialityIndex` is the
   * category's position in `DoctorCategories`: the first entry gives 0, the third gives 2.
   * `signup` calls this after validation, so a category has been chosen by then.
   */
  private profile(): NewDoctorProfile {
    // The control is needed as well as its value, because only the control knows `dirty`. An
    // untouched picture spreads `false`, which adds no property, so the key is absent from the
    // record; a dirty control adds the key even when its value is null.
    const { profilePicture } = this.doctorProfileForm.controls;
    const value = this.doctorProfileForm.getRawValue();
    return {
      prefix: 'Dr.',
      firstName: value.firstName,
      lastName: value.lastName,
      location: value.location,
      phone: value.phone,
      ...(profilePicture.dirty && { profilePicture: profilePicture.value }),
      titleCategory: value.titleCategory,
      category: value.category,
      summary: { specialty: null, title: null, experience: value.experience },
      activity: { helped: 0, endorsements: 0, thanks: 0 },
      social: { linkedInUrl: value.linkedInUrl, personalWebsiteUrl: value.personalWebsiteUrl },
      workExperience: [{ workplace: null, position: null, startDate: null, endDate: null }],
      education: [
        { university: value.university, degree: 'Licență', startDate: null, endDate: value.graduationYear },
      ],
      currentWorkPlace: [
        { workplace: value.workplace, address: null, googleMaps: null, phone: null, website: null },
      ],
      status: 'green',
      verified: false,
      feeTransfers: [],
      specialityIndex: DoctorCategories.indexOf(value.category ?? ''),
    };
  }
}
