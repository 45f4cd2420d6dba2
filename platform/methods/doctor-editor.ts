/*
 * Saves a doctor's changes to the profile and practice page, and tells whether a practice user
 * name is taken. The sent fields pass through their shapes, are laid over the stored profile, and
 * the merged result is validated. The picture and the practice follow as separate steps, the
 * latter through editedPractice and editedCodes, which carry over what the doctor can't set. The
 * record is written once at the end, so an error in any check leaves the stored profile unchanged.
 */
import type { DoctorEditorMethods } from '../../model/contract/doctor-editor';
import { isEqual } from '../../model/ddp/ejson';
import { PlatformError } from '../../model/ddp/messages';
import type {
  DoctorProfile,
  RemoteConsultationOption,
  VirtualPracticeDiscountCode,
  VirtualPracticeSettings,
} from '../../model/records/doctor-profile';
import { pick } from '../../model/rules/pick';
import { isPhone } from '../../model/rules/normalize-phone';
import {
  MAX_PRACTICE_PRICE,
  MAX_CONSULTATION_MINUTES,
  MAX_DISCOUNT_CODE_LENGTH,
  PRACTICE_DISCOUNTS,
  PRACTICE_USERNAME,
  MIN_CONSULTATION_MINUTES,
  MIN_DISCOUNT_CODE_LENGTH,
  MIN_PRACTICE_USERNAME_LENGTH,
} from '../../model/tables/practice';
import { TitleCategories } from '../../model/tables/prices';
import { DoctorCategories } from '../../model/tables/specialties';
import { TitlePrefixes } from '../../model/tables/title-prefixes';
import { storePicture } from '../accounts/profile-pictures';
import { RequestContext, Handlers, notAllowed, requireRole } from '../ddp/handlers';
import {
  bool,
  isLink,
  list,
  number,
  optional,
  personName,
  record,
  refused,
  Shape,
  ShapeOf,
  text,
} from '../ddp/shapes';
import { practiceOwner } from '../doctors/doctor-profile';

const words = optional(text());
/**
 * Accepts a number as it is and hands anything else to the text shape, so both 2010 and "2010"
 * pass.
 */
const years = optional((value) => (typeof value === 'number' ? value : text()(value)));
/**
 * A null or missing list becomes an empty one, so a doctor can clear a section by sending null.
 */
const entries =
  <Fields extends Record<string, Shape<unknown>>>(fields: Fields) =>
  (value: unknown) =>
    list(record(fields))(value ?? []);

/**
 * This table decides what a doctor can edit: updateDoctorProfile ignores a top-level field that
 * isn't here, whereas an unknown field inside a nested record is refused.
 */
const editable = {
  firstName: optional(personName()),
  lastName: optional(personName()),
  titlePrefix: words,
  titleCategory: words,
  category: words,
  supraCategory: words,
  location: words,
  phone: words,
  about: words,
  summary: optional(record({ specialty: words, title: words, experience: years })),
  social: optional(record({ linkedInUrl: words, personalWebsiteUrl: words })),
  currentWorkPlace: entries({
    workplace: words,
    address: words,
    googleMaps: words,
    phone: words,
    website: words,
  }),
  workExperience: entries({ workplace: words, position: words, startDate: years, endDate: years }),
  education: entries({ university: words, degree: words, startDate: years, endDate: years }),
  papers: entries({ title: words, authors: words }),
  conferences: entries({ name: words, organizer: words, location: words }),
  certifications: entries({ title: words, issuer: words }),
  memberships: entries({ institution: words }),
} satisfies { [Field in keyof DoctorProfile]?: Shape<unknown> };

const option = optional(
  record({ enabled: optional(bool), price: optional(number()), duration: optional(number()) }),
);
/**
 * There is no shape for `enabled`, so a practice that contains it is refused. The sent uses may
 * have any form because they only help to recognise a renamed code and are not stored.
 */
const practiceSettings = record({
  status: optional(bool),
  username: words,
  description: words,
  basePrice: optional(number()),
  followupPrice: optional(number()),
  discountCodes: optional(
    list(
      record({
        code: text(),
        discount: number(),
        active: optional(bool),
        usages: optional(list((use) => use)),
      }),
    ),
  ),
  remoteConsultation: optional(record({ phoneCall: option, videoCall: option })),
} satisfies Record<Exclude<keyof VirtualPracticeSettings, 'enabled'>, Shape<unknown>>);

const lockedOnceVerified = ['firstName', 'lastName', 'titleCategory', 'category'];

/**
 * Gets the merged profile, so a stored value that breaks a rule stops the save even if the change
 * doesn't touch it. Phone, title prefix and links may be empty, but names, location, title
 * category and category are required.
 */
function isValidProfile(profile: DoctorProfile): boolean {
  const { firstName, lastName, location, phone, titlePrefix, titleCategory, category = '' } = profile;
  const { supraCategory = '', summary, social = {} } = profile;
  // A text such as "12" becomes 12. Other words become NaN, which fails both comparisons below.
  const experience = Number(summary?.experience ?? 0);
  return (
    !!firstName &&
    !!lastName &&
    !!location &&
    (!phone || isPhone(phone)) &&
    (!titlePrefix || TitlePrefixes.some(({ id }) => id === titlePrefix)) &&
    TitleCategories.some(({ id }) => id === titleCategory) &&
    DoctorCategories.includes(category) &&
    supraCategory.length <= 100 &&
    experience >= 0 &&
    experience <= 100 &&
    Object.values(social).every((link) => !link || isLink(link))
  );
}

const isWithin = (value: unknown, least: number, most: number) =>
  typeof value === 'number' && value >= least && value <= most;
const isPrice = (value: unknown) => isWithin(value, 0, MAX_PRACTICE_PRICE);
/**
 * An option that is missing or switched off is valid whatever its other values are. One that is
 * switched on needs a price, but may leave out the duration.
 */
const isValidOption = ({ enabled, price, duration }: RemoteConsultationOption = {}) =>
  !enabled ||
  (isPrice(price) &&
    (duration === undefined || isWithin(duration, MIN_CONSULTATION_MINUTES, MAX_CONSULTATION_MINUTES)));
const isValidCode = ({ code, discount }: VirtualPracticeDiscountCode) =>
  /^[A-Z0-9]+$/.test(code) &&
  isWithin(code.length, MIN_DISCOUNT_CODE_LENGTH, MAX_DISCOUNT_CODE_LENGTH) &&
  PRACTICE_DISCOUNTS.includes(discount);

/**
 * If nobody owns the name, the caller's own id stands in for the owner's, so the comparison gives
 * false, as it does for the caller's own name.
 */
const isTaken = (call: RequestContext, name: string): boolean =>
  (practiceOwner(call, name)?._id ?? call.userId) !== call.userId;

/** Returns the edited discount codes with the stored lists of their uses. Throws if a used code was removed. */
function editedCodes(
  stored: VirtualPracticeDiscountCode[] = [],
  sent: VirtualPracticeDiscountCode[] = [],
): VirtualPracticeDiscountCode[] {
  // A copy, because `take` removes entries and the stored list must stay intact.
  const former = [...stored];
  // Removing the match means that each stored code is used at most once, which keeps two codes of
  // the same name apart.
  const take = (isIt: (code: VirtualPracticeDiscountCode) => boolean) => {
    const at = former.findIndex(isIt);
    return at < 0 ? undefined : former.splice(at, 1)[0];
  };
  // All matches by name are made before any rename is considered, so a renamed code can't claim
  // the uses of a stored code that a later entry still names.
  const namesakes = sent.map(({ code }) => take((known) => known.code === code));
  const codes = sent.map((code, at) => {
    const { usages = [] } = code;
    // Compares only as many uses as the form sent, because the code may have been used since the
    // form was loaded. If [u1] is sent and [u1, u2] is stored, they match and both uses are kept.
    const isRenamed = (known: VirtualPracticeDiscountCode) =>
      usages.length > 0 && isEqual(known.usages?.slice(0, usages.length), usages);
    const known = namesakes[at] ?? take(isRenamed);
    return { ...pick(code, ['code', 'discount', 'active']), usages: known?.usages ?? [] };
  });
  // What remains here was matched neither by name nor by uses. Such a code may disappear only if
  // it has no uses.
  if (former.some(({ usages }) => usages?.length)) {
    throw new PlatformError(400, 'Un cod folosit nu poate fi șters');
  }
  return codes;
}

function editedPractice(
  call: RequestContext,
  current: VirtualPracticeSettings,
  sent: ShapeOf<typeof practiceSettings>,
): VirtualPracticeSettings {
  // A missing user name becomes an empty text, which fails the length check below instead of
  // breaking it.
  const { username = '', description, basePrice, followupPrice } = sent;
  const { remoteConsultation = current.remoteConsultation ?? {} } = sent;
  const discountCodes = editedCodes(current.discountCodes, sent.discountCodes);
  const isValid =
    PRACTICE_USERNAME.test(username) &&
    username.length >= MIN_PRACTICE_USERNAME_LENGTH &&
    !!description &&
    isPrice(basePrice) &&
    isPrice(followupPrice) &&
    discountCodes.every(isValidCode) &&
    isValidOption(remoteConsultation.phoneCall) &&
    isValidOption(remoteConsultation.videoCall);
  if (!isValid) throw refused();
  // Another doctor may have taken the user name since the form checked it.
  if (isTaken(call, username)) {
    throw new PlatformError(400, 'Acest nume de utilizator este folosit deja de alt doctor');
  }
  // `enabled` comes from the stored practice, since the sent one can't contain it. Consultation
  // options are stored only if the practice already had some, so a doctor can't add them here.
  return {
    ...current,
    ...sent,
    discountCodes,
    remoteConsultation: current.remoteConsultation && remoteConsultation,
  };
}

export const doctorEditorMethods = {
  updateDoctorProfile(call, change) {
    const { _id, doctorProfile: current } = requireRole(call, 'doctor');
    if (!current) throw notAllowed();
    const { verified, editProfileFreeze, virtualPractice: practice } = current;
    // A field counts as sent if its key is present, so null clears a value while a missing key
    // leaves it alone. For a verified doctor the locked fields are dropped without an error.
    const edited = Object.entries(editable)
      .filter(([field]) => field in change && !(verified && lockedOnceVerified.includes(field)))
      .map(([field, taken]) => [field, taken(change[field as keyof DoctorProfile])]);
    const profile = { ...current, ...(Object.fromEntries(edited) as Partial<DoctorProfile>) };

    // The freeze and the profile rules apply to fields and picture. A change with only the
    // practice page skips this block.
    if (edited.length || 'profilePicture' in change) {
      if (editProfileFreeze) throw new PlatformError(403, 'Echipa Kelvora a înghețat profilul.');
      if (!isValidProfile(profile)) throw refused();
      // Keeps the index in step with the category, which isValidProfile has just found in the same
      // list.
      profile.specialityIndex = DoctorCategories.indexOf(profile.category!);
    }
    if ('profilePicture' in change) {
      // Runs after the checks above, so a profile refused by them stores no picture.
      profile.profilePicture = storePicture(call.files, change.profilePicture, current.profilePicture);
    }
    if (change.virtualPractice) {
      // A doctor can edit a practice page only once it is enabled, and can't enable it through
      // this method.
      if (!practice?.enabled) throw notAllowed();
      profile.virtualPractice = editedPractice(call, practice, practiceSettings(change.virtualPractice));
    }
    call.users.update(_id, { doctorProfile: profile });
  },
  virtualPracticeUsernameExists: (call, username) => isTaken(call, String(username)),
} satisfies Handlers<DoctorEditorMethods>;
