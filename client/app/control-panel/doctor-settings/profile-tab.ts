/*
 * Supplies what the control panel's profile tab works with for one doctor: two lists of on/off
 * switches, the handlers of three text fields and the save functions of two selects. A switch
 * reads its state from the user record through isOn and writes it by calling a server method
 * through save; the record itself is not edited here. The doctor, the connection and the toasts
 * come from the DoctorPart base class. The SMS switch also drives the getsSms signal, which
 * decides whether the phone number can be edited.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, linkedSignal } from '@angular/core';
import { Validators } from '@angular/forms';
import { phoneNumber } from '@app/kit/form/form-rules';
import { SavedField, TextChange } from '@app/services/saved-field';
import { PlatformError } from '@model/ddp/messages';
import type { User } from '@model/records/user';
import { takesQuestions } from '@model/rules/question-doctors';
import { LinkedinRegex, WebsiteRegex } from '@model/tables/limits';
import { TitleCategories } from '@model/tables/prices';
import { DoctorCategories } from '@model/tables/specialties';
import { StoredSwitch } from '../stored-switch';
import { DoctorArticles } from './doctor-articles';
import { DoctorPart } from './doctor-part';
import { StoredSelect } from './stored-select';

/**
 * One switch as plain data. Its functions receive the user or the doctor's id as an argument, so
 * the lists are built once, while the state is worked out from whichever record is passed in.
 */
interface ProfileSwitch {
  name: string;
  icon?: string;
  texts: readonly [on: string, off: string];
  /**
   * Undefined when the record lacks the field, for example when the user has no doctorProfile.
   */
  isOn(user: User): boolean | undefined;
  isLocked?(user: User): boolean;
  save(doctorId: string, isOn: boolean): Promise<unknown>;
}

/**
 * A user without any list of options counts as getting no SMS: the double negation turns undefined
 * into false, so the signal built on this holds a real boolean.
 */
const getsSms = ({ marketingCommunicationOptions }: User) =>
  !!marketingCommunicationOptions?.includes('account-sms');

@Component({
  selector: 'profile-tab',
  templateUrl: './profile-tab.html',
  styles: `
    :host {
      display: block;
    }
    .row {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 0.25rem 1rem;
      align-items: center;
      padding: 0.6rem 0;
      border-bottom: 1px solid var(--line);
    }
    .icon {
      color: var(--muted);
    }
    .icon.on {
      color: var(--primary);
    }
    @media (max-width: 767px) {
      .row:has(saved-field, stored-select) {
        grid-template-columns: 1fr;
      }
    }
  `,
  imports: [DoctorArticles, NgTemplateOutlet, SavedField, StoredSelect, StoredSwitch],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProfileTab extends DoctorPart {
  protected readonly specialtyCategories = DoctorCategories;
  protected readonly titleCategories = TitleCategories.map(({ id }) => id);
  protected readonly phoneRule = phoneNumber;
  protected readonly websiteRule = Validators.pattern(WebsiteRegex);
  protected readonly linkedInRule = Validators.pattern(LinkedinRegex);

  /**
   * The save functions may use getsSms although that field is initialised further down, because
   * they run only when a switch is saved. Calling switching already works here, since it is a
   * method on the prototype and not a field.
   */
  protected readonly accountSwitches: readonly ProfileSwitch[] = [
    {
      name: 'Profil',
      texts: ['ACTIVAT', 'DEZACTIVAT'],
      isOn: ({ doctorProfile }) => doctorProfile?.verified,
      save: async (doctorId, isOn) => {
        // A rejected call leaves the function here, so the warning appears only after the server
        // has accepted the change.
        await this.connection.call('updateDoctorVerifiedStatus', isOn, doctorId);
        // Nothing here checks whether unanswered questions exist, which is why the text starts
        // with "Dacă".
        if (!isOn) this.toasts.warning('Dacă doctorul are întrebări fără răspuns, dă-le altui doctor.');
      },
    },
    {
      name: 'Status',
      texts: ['ONLINE', 'OFFLINE'],
      // Only 'green' counts as online. Another status, or a missing profile, gives false.
      isOn: ({ doctorProfile }) => doctorProfile?.status === 'green',
      save: this.switching('updateOnlineStatus'),
    },
    {
      name: 'Cabinet virtual',
      texts: ['ACTIVAT', 'DEZACTIVAT'],
      isOn: ({ doctorProfile }) => doctorProfile?.virtualPractice?.enabled,
      save: this.switching('updateDoctorVirtualPracticeActivated'),
    },
    {
      name: 'Status cabinet virtual',
      texts: ['ONLINE', 'OFFLINE'],
      isOn: ({ doctorProfile }) => doctorProfile?.virtualPractice?.status,
      // The online status can be changed only while the virtual practice is enabled. A missing
      // profile or practice locks the switch too.
      isLocked: ({ doctorProfile }) => !doctorProfile?.virtualPractice?.enabled,
      save: this.switching('updateVirtualPracticeOnlineStatus'),
    },
    {
      name: 'Notificări SMS',
      texts: ['ACTIVATE', 'DEZACTIVATE'],
      isOn: getsSms,
      // Sets the signal before the server has answered, so that what depends on it reacts at once.
      // A linkedSignal can be written like this and is still computed anew when the doctor's
      // record changes.
      save: (doctorId, isOn) => {
        this.getsSms.set(isOn);
        return this.connection.call('updateDoctorSmsNotifications', isOn, doctorId).catch((error) => {
          // Goes back to what the record says now, not to the opposite of isOn, because the record
          // may have changed during the call.
          this.getsSms.set(getsSms(this.doctor()));
          // Passes the failure on. Without this line the promise would resolve and the caller
          // would take the save for a success.
          throw error;
        });
      },
    },
    {
      name: 'Notificări SMS - Primul doctor disponibil',
      texts: ['ACTIVATE', 'DEZACTIVATE'],
      isOn: ({ marketingCommunicationOptions }) => marketingCommunicationOptions?.includes('dynamic-sms'),
      save: this.switching('updateDoctorSmsNotificationsDynamic'),
    },
  ];
  protected readonly staffSwitches: readonly ProfileSwitch[] = [
    {
      name: 'Ascuns din listă',
      icon: 'eye slash outline',
      texts: ['ASCUNS', 'VIZIBIL'],
      isOn: ({ doctorProfile }) => doctorProfile?.hidden,
      save: async (doctorId, isOn) => {
        await this.connection.call('updateDoctorHidden', isOn, doctorId);
        // Asked for only after the call, because the profile may have changed while the server was
        // busy.
        const profile = this.latestProfile();
        // One of the two checks is enough for the warning. Making the doctor visible again never
        // warns.
        if (isOn && (takesQuestions(profile) || takesQuestions(profile, true))) {
          this.toasts.warning(
            'Pacienții îi pot scrie cât timp „Status” sau „Status cabinet virtual” este ONLINE.',
          );
        }
      },
    },
    {
      name: 'Înghețare profil',
      icon: 'snowflake outline',
      texts: ['INGHEȚAT', 'EDITABIL'],
      isOn: ({ doctorProfile }) => doctorProfile?.editProfileFreeze,
      save: this.switching('updateEditProfileFreezeStatus'),
    },
    {
      name: 'Doctorul a fost contactat',
      texts: ['DA', 'NU'],
      isOn: ({ doctorProfile }) => doctorProfile?.onboarding?.status,
      // This server method takes the doctor's id first and the new state second, the reverse of
      // what switching sends, so it can't be built with switching.
      save: (doctorId, isOn) => this.connection.call('updateDoctorOnboardingStatus', doctorId, isOn),
    },
    {
      name: 'Documente contract vizibile',
      texts: ['DA', 'NU'],
      isOn: ({ doctorProfile }) => doctorProfile?.forceShowContract,
      save: this.switching('updateForceShowContract'),
    },
  ];
  /** While false, the phone number can't be edited. */
  protected readonly getsSms = linkedSignal(() => getsSms(this.doctor()));

  /**
   * The prefix +4 is dropped only if a 0 follows it, perhaps after spaces: "+4 0712" becomes
   * "0712", while "+44 20" keeps all its digits as "4420". An empty or blank text passes the check
   * below and is sent as an empty string.
   */
  protected readonly updatePhoneNumber = this.changeOf('numărul de telefon', (text) => {
    // For example, "+40712 345 678" is stored as "0712345678".
    const digits = text.replace(/^\s*\+4(?=\s*0)/, '').replace(/\D/g, '');
    // A text like "-" must not delete the stored number.
    if (text.trim() && !digits) return Promise.reject(new PlatformError(400));
    return this.connection.call('updateDoctorPhoneNumber', digits, this.doctor()._id);
  });
  protected readonly updateWebsite = this.changeOf('website-ul personal', (url) =>
    this.connection.call('updateDoctorWebsite', url, this.doctor()._id),
  );
  protected readonly updateLinkedIn = this.changeOf('profilul de LinkedIn', (url) =>
    this.connection.call('updateDoctorLinkedIn', url, this.doctor()._id),
  );
  /**
   * Null stands for a cleared choice and goes to the server unchanged.
   */
  protected readonly updateSpecialtyCategory = (category: string | null) =>
    this.connection.call('updateDoctorSpecialtyCategory', category, this.doctor()._id);
  protected readonly updateTitleCategory = (titleCategory: string | null) =>
    this.connection.call('updateDoctorTitleCategory', titleCategory, this.doctor()._id);

  /**
   * Builds the save function for server methods that take the new state first and the doctor's id
   * second. Add a method to this union only if it has that order.
   */
  private switching(
    method:
      | 'updateDoctorSmsNotificationsDynamic'
      | 'updateDoctorVirtualPracticeActivated'
      | 'updateEditProfileFreezeStatus'
      | 'updateForceShowContract'
      | 'updateOnlineStatus'
      | 'updateVirtualPracticeOnlineStatus',
  ): ProfileSwitch['save'] {
    return (doctorId, isOn) => this.connection.call(method, isOn, doctorId);
  }

  /**
   * The noun is put into the middle of both sentences, so it needs its article: 'website-ul
   * personal' gives "S-a actualizat website-ul personal pentru", which is handed to withName. The
   * messages are functions, so they are worded when they are needed and not when the field is
   * created.
   */
  private changeOf(what: string, save: TextChange['save']): TextChange {
    return {
      save,
      success: () => this.withName(`S-a actualizat ${what} pentru`),
      failure: () => this.withName(`EROARE! Nu s-a putut actualiza ${what} pentru`),
    };
  }
}
