import type { PracticeMethods } from '../../model/contract/practice';
import { PlatformError } from '../../model/ddp/messages';
import { isEmailAddress } from '../../model/rules/credentials';
import { practiceInvitation } from '../../model/rules/practice-invitation';
import { isPhone } from '../../model/rules/normalize-phone';
import { RequestContext, Handlers, notAllowed, requireOwnOrAdmin } from '../ddp/handlers';

function invitationOf(call: RequestContext, doctorId: string): { text: string; link: string } {
  const { doctorProfile } = requireOwnOrAdmin(call, doctorId);
  const username = doctorProfile?.virtualPractice?.username;
  if (!username) throw notAllowed();
  const link = `${call.rootUrl}dr/${username}`;
  return { text: practiceInvitation(doctorProfile, link).join('\n'), link };
}

export const practiceMethods = {
  sendVirtualPracticeLinkViaSms(call, doctorId, _basePath, phone) {
    const message = invitationOf(call, doctorId);
    if (!isPhone(phone)) throw new PlatformError(400, 'The phone number is not valid');
    call.outbox.send({ channel: 'sms', to: phone, ...message });
  },
  sendVirtualPracticeLinkViaEmail(call, doctorId, _basePath, email) {
    const message = invitationOf(call, doctorId);
    if (!isEmailAddress(email)) throw new PlatformError(400, 'The address is not valid');
    call.outbox.sendMail({ to: email, subject: 'Invitație în cabinetul virtual', ...message });
  },
} satisfies Handlers<PracticeMethods>;
