/*
 * Registers a doctor from the public sign-up form. The form data is untrusted, so only named
 * fields are copied from it, after texts has dropped unusable values; a dropped required field
 * then fails the validation. Only a valid form gets as far as storing the picture and creating the
 * account, which starts online but unverified.
 */
import type { DoctorSignupMethods } from '../../model/contract/doctor-signup';
import { PlatformError } from '../../model/ddp/messages';
import { isPhone } from '../../model/rules/normalize-phone';
import { TitleCategories } from '../../model/tables/prices';
import { DoctorCategories } from '../../model/tables/specialties';
import { storePicture } from '../accounts/profile-pictures';
import type { Handlers } from '../ddp/handlers';
import { isLink, oneLine, unlinked } from '../ddp/shapes';
import { createPasswordUser } from './sign-up';

const MAX_TEXT_LENGTH = 150;

/**
 * Copies the listed keys whose values are non-blank strings of at most 150 characters, reduced to
 * one line. Other values are left out without an error, and Object() turns a missing record into
 * an empty one.
 */
function texts<Key extends string>(record: unknown, ...keys: Key[]): Partial<Record<Key, string>> {
  const given = Object(record) as Partial<Record<Key, unknown>>;
  const isText = (key: Key) => {
    const value = given[key];
    return typeof value === 'string' && !!oneLine(value) && value.length <= MAX_TEXT_LENGTH;
  };
  const taken = keys.filter(isText).map((key) => [key, oneLine(given[key] as string)]);
  return Object.fromEntries(taken) as Partial<Record<Key, string>>;
}

export const doctorSignupMethods = {
  async createDoctorUser(call, email, password, profile, marketingAgreement) {
    const personal = texts(
      profile,
      'firstName',
      'lastName',
      'location',
      'phone',
      'titleCategory',
      'category',
    );
    // The defaults give the phone and category checks a string even when texts has dropped the
    // field.
    const { location, phone = '', titleCategory, category = '' } = personal;
    // Names are cleaned further with unlinked, and the results replace the raw names when the
    // profile is built below.
    const [firstName, lastName] = [personal.firstName, personal.lastName].map((name) => unlinked(name ?? ''));
    const social = texts(profile?.social, 'linkedInUrl', 'personalWebsiteUrl');
    // Social links are optional: with none given, every() is true for the empty list. A required
    // text that was too long is already missing here and fails.
    const isValid =
      firstName &&
      lastName &&
      location &&
      isPhone(phone) &&
      TitleCategories.some(({ id }) => id === titleCategory) &&
      DoctorCategories.includes(category) &&
      Object.values(social).every(isLink);
    if (!isValid) throw new PlatformError(400, 'Există erori în formular');

    // Marketing consent needs exactly true; any other value adds no options at all. The index
    // can't be -1, because the category was found in the list above.
    await createPasswordUser(call, email, password, {
      roles: ['doctor'],
      ...(marketingAgreement === true && { marketingCommunicationOptions: ['account', 'marketing'] }),
      doctorProfile: {
        ...personal,
        firstName,
        lastName,
        prefix: 'Dr.',
        specialityIndex: DoctorCategories.indexOf(category),
        profilePicture: storePicture(call.files, profile.profilePicture),
        summary: texts(profile.summary, 'experience'),
        social,
        workExperience: [{}],
        education: [texts(profile.education?.[0], 'university', 'degree', 'endDate')],
        currentWorkPlace: [texts(profile.currentWorkPlace?.[0], 'workplace')],
        status: 'green',
        verified: false,
        activity: { helped: 0, endorsements: 0, thanks: 0 },
        feeTransfers: [],
      },
    });
  },
} satisfies Handlers<DoctorSignupMethods>;
