/*
 * Lets administrators change a doctor's profile settings and notification consents. Each method
 * checks the value with a shape from the top of the file and then writes it through
 * changeDoctorProfile, except for consents, which are stored on the user. Settings that differ
 * only in their field are built by small functions that return a handler. Nested objects are read
 * first and written back whole, so that their other fields are kept.
 */
import type { DoctorSettingsMethods } from '../../model/contract/doctor-settings';
import type { DoctorProfile, DoctorSocialLinks } from '../../model/records/doctor-profile';
import type { ConsentKey } from '../../model/records/user';
import { notificationConsentsOf } from '../../model/rules/notification-consents';
import { TitleCategories } from '../../model/tables/prices';
import { DoctorCategories } from '../../model/tables/specialties';
import { RequestContext, forAdministrators, Handlers } from '../ddp/handlers';
import { filledText, bool, link, list, number, oneOf, optional, record, text } from '../ddp/shapes';
import { changeDoctorProfile, requireDoctorProfile } from '../doctors/doctor-profile';
import { notifyAboutAccount } from '../notifications/notify';

const words = optional(text());
const address = optional(
  record({
    locality: words,
    street: words,
    number: words,
    unit: words,
    stair: words,
    floor: words,
    apartment: words,
  }),
);
/** Older records store the address as a single text. */
const personalAddress = (value: unknown) => (typeof value === 'string' ? text()(value) : address(value));
/**
 * Shared by the identity card and the legal representative. The card overrides the address with
 * personalAddress, so only there may it be a single text.
 */
const person = { lastName: words, firstName: words, serie: words, nr: words, cnp: words, address };
const contractData = record({
  identityCard: record({
    ...person,
    address: personalAddress,
    issuedBy: words,
    validityStart: words,
    validityEnd: words,
  }),
  contract: record({
    contractDate: words,
    doctorSpeciality: words,
    legalPerson: optional(
      record({
        position: words,
        name: words,
        address,
        onrc: words,
        cuiCif: words,
        iban: words,
        bank: words,
      }),
    ),
    legalRepresentative: optional(record({ position: words, ...person, issuedBy: words })),
  }),
});

/** In lei. */
const price = number(1);
const tariff = record({
  basePrice: price,
  baseFee: price,
  followupPrice: price,
  followupFee: price,
  videoMeetingBasePrice: price,
  videoMeetingFee: price,
  videoMeetingFollowupPrice: price,
  videoMeetingFollowupFee: price,
});

/**
 * Builds a handler for one yes-or-no field at the top level of the profile.
 */
const switchOf =
  (field: 'verified' | 'hidden' | 'editProfileFreeze') =>
  (call: RequestContext, value: boolean, doctorId: string): void =>
    changeDoctorProfile(call, doctorId, { [field]: bool(value) });

const practiceSwitch =
  (field: 'enabled' | 'status') =>
  (call: RequestContext, value: boolean, doctorId: string): void => {
    const { virtualPractice } = requireDoctorProfile(call, doctorId);
    // Copying the current practice keeps its user name and discount codes. A doctor without a
    // practice gets one that contains just this field.
    const changed = { ...virtualPractice, [field]: bool(value) };
    changeDoctorProfile(call, doctorId, { virtualPractice: changed });
  };

const consentSwitch =
  (consent: ConsentKey) =>
  (call: RequestContext, value: boolean, doctorId: string): void => {
    // Called only for its check that the doctor exists, since the consents aren't part of the
    // profile.
    requireDoctorProfile(call, doctorId);
    // The consent is taken out first in both cases, so switching it on twice doesn't list it
    // twice: ['account', 'dynamic-sms'] stays as it is when 'dynamic-sms' is switched on again.
    const others = notificationConsentsOf(call.users.get(doctorId)).filter((key) => key !== consent);
    const options = bool(value) ? [...others, consent] : others;
    call.users.update(doctorId, { marketingCommunicationOptions: options });
  };

const socialLink =
  (name: keyof DoctorSocialLinks) =>
  (call: RequestContext, url: string, doctorId: string): void => {
    const { social } = requireDoctorProfile(call, doctorId);
    // An empty value skips the link check, which makes it possible to clear a link; anything else
    // has to pass it.
    changeDoctorProfile(call, doctorId, { social: { ...social, [name]: url && link(url) } });
  };

/**
 * The wrapper refuses callers who aren't administrators, so the handlers don't check the role
 * themselves.
 */
export const doctorSettingsMethods = forAdministrators({
  updateDoctorVerifiedStatus(call, value, doctorId) {
    // Must be read before the switch, because afterwards the old value is gone and repeated clicks
    // couldn't be told from a real activation.
    const wasVerified = requireDoctorProfile(call, doctorId).verified;
    switchOf('verified')(call, value, doctorId);
    // The user is fetched again here, so the notification is based on the record after the change.
    if (value && !wasVerified) notifyAboutAccount(call, call.users.get(doctorId), 'profileActivated');
  },
  updateOnlineStatus(call, value, doctorId) {
    changeDoctorProfile(call, doctorId, { status: bool(value) ? 'green' : 'red' });
  },
  updateDoctorVirtualPracticeActivated: practiceSwitch('enabled'),
  updateVirtualPracticeOnlineStatus: practiceSwitch('status'),
  updateDoctorSmsNotifications: consentSwitch('account-sms'),
  updateDoctorSmsNotificationsDynamic: consentSwitch('dynamic-sms'),
  updateDoctorWebsite: socialLink('personalWebsiteUrl'),
  updateDoctorLinkedIn: socialLink('linkedInUrl'),
  updateDoctorSpecialtyCategory(call, value, doctorId) {
    const category = optional(oneOf(DoctorCategories))(value);
    // The index is derived from the category and saved together with it, so the two can't
    // disagree. If the category is cleared, the index is undefined too.
    const specialityIndex = category && DoctorCategories.indexOf(category);
    changeDoctorProfile(call, doctorId, { category, specialityIndex } as Partial<DoctorProfile>);
  },
  updateDoctorTitleCategory(call, value, doctorId) {
    // Only ids from the price table are accepted, and an empty choice removes the title category.
    const titleCategory = optional(oneOf(TitleCategories.map(({ id }) => id)))(value);
    changeDoctorProfile(call, doctorId, { titleCategory });
  },
  updateDoctorHidden: switchOf('hidden'),
  updateEditProfileFreezeStatus: switchOf('editProfileFreeze'),
  updateKelvoraArticles(call, articles, doctorId) {
    // The list replaces the earlier articles completely. Every article needs a title and a valid
    // link, so one bad entry refuses the whole call.
    const medicalArticles = list(record({ title: filledText(), url: link }))(articles);
    changeDoctorProfile(call, doctorId, { medicalArticles });
  },
  updateDoctorProfileContract(call, data, doctorId) {
    // The checked data has the keys identityCard and contract, which go directly into the profile
    // and replace both parts.
    changeDoctorProfile(call, doctorId, contractData(data));
  },
  updateDoctorPriceSettings(call, prices, doctorId) {
    changeDoctorProfile(call, doctorId, { priceSettings: optional(tariff)(prices) });
  },
} satisfies Handlers<DoctorSettingsMethods>);
