import type { KnownAccount, SignUpMethods } from '../../model/contract/sign-up';
import { PlatformError } from '../../model/ddp/messages';
import type { ConsentKey, PatientProfile, User } from '../../model/records/user';
import { hashPassword, isEmailAddress } from '../../model/rules/credentials';
import { pick } from '../../model/rules/pick';
import type { RequestContext, Handlers } from '../ddp/handlers';
import { personName } from '../ddp/shapes';
import { notifyAboutAccount } from '../notifications/notify';
import { userByEmail } from './accounts';

/** Returns the e-mail address in lower case. Throws if the address is invalid or already used. */
export function newAddress(call: RequestContext, email: unknown): string {
  const address = String(email).trim().toLowerCase();
  if (!isEmailAddress(address)) throw new PlatformError(400, 'Adresa de e-mail nu este validă');
  if (userByEmail(call, address)) throw new PlatformError(403, 'Email already exists.');
  return address;
}

export async function createPasswordUser(
  call: RequestContext,
  email: string,
  password: string,
  account: Omit<User, '_id' | 'emails' | 'services' | 'createdAt'>,
): Promise<User> {
  const chosen = hashPassword(String(password));
  const address = newAddress(call, email);
  const user = call.users.insert({
    ...account,
    emails: [{ address }],
    services: { password: true },
    language: call.language,
    createdAt: call.now(),
  });
  await call.credentials.setPassword(user._id, chosen);
  sendVerificationMail(call, user);
  return user;
}

export function sendVerificationMail(call: RequestContext, user: User): void {
  const link = `verify-mail/${call.credentials.issue(user._id, 'verify-email')}`;
  notifyAboutAccount(call, user, 'confirmAddress', { link });
}

function patient(
  firstName: unknown,
  lastName: unknown,
  acceptsMessages: unknown,
): Pick<User, 'roles' | 'patientProfile' | 'marketingCommunicationOptions'> {
  const profile: PatientProfile = {
    firstName: personName()(firstName ?? ''),
    lastName: personName()(lastName ?? ''),
    profilePicture: null,
  };
  if (!profile.firstName) throw new PlatformError(400, 'Prenumele este obligatoriu');
  if (!profile.lastName) throw new PlatformError(400, 'Numele de familie este obligatoriu');
  const consents: ConsentKey[] = acceptsMessages === true ? ['account', 'marketing'] : [];
  return { roles: ['patient'], patientProfile: profile, marketingCommunicationOptions: consents };
}

/** Anybody can request this data. */
function knownAccount({ emails, services, roles, patientProfile, doctorProfile }: User): KnownAccount {
  return {
    emails: emails?.map(({ address }) => ({ address })),
    services: Object.fromEntries(Object.keys(services ?? {}).map((name) => [name, true])),
    roles,
    patientProfile: patientProfile && pick(patientProfile, ['firstName', 'lastName', 'profilePicture']),
    doctorProfile:
      doctorProfile && pick(doctorProfile, ['firstName', 'lastName', 'prefix', 'profilePicture']),
  };
}

export const signUpMethods = {
  getUserByEmail(call, email) {
    const user = userByEmail(call, email);
    return user && knownAccount(user);
  },
  async createPatientUser(call, email, password, profile, acceptsMessages) {
    const account = patient(profile?.firstName, profile?.lastName, acceptsMessages);
    const user = await createPasswordUser(call, email, password, account);
    notifyAboutAccount(call, user, 'welcome');
  },
  finalizeSocialSignUp(call, userId, email, firstName, lastName, acceptsMessages, _accountType) {
    const held = call.socialLogins.held(userId);
    if (!held) throw new PlatformError(403, 'Înregistrarea a expirat. Încearcă din nou');
    // An address from the provider is already confirmed, but an address that the person typed isn't.
    const confirmed = held.identity.email;
    const address = newAddress(call, confirmed ?? email);
    const user = call.users.insert({
      ...patient(firstName, lastName, acceptsMessages),
      _id: userId,
      emails: [{ address, ...(confirmed && { verified: true }) }],
      services: { [held.provider]: true },
      language: call.language,
      createdAt: call.now(),
    });
    call.socialLogins.release(userId);
    notifyAboutAccount(call, user, 'welcome');
    if (!confirmed) sendVerificationMail(call, user);
  },
} satisfies Handlers<SignUpMethods>;
