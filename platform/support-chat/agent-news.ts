/*
 * Builds the Romanian notice about a support chat for the agents, with a link into the control
 * panel. As long as the owner hasn't closed the chat, it announces a new chat; afterwards it
 * reports the end and any feedback.
 */
import type { NotificationChannels } from '../../model/contract/notifications';
import type { Chat } from '../../model/records/chat';
import { ChatFeedbacks } from '../../model/tables/chat';
import type { Notification } from '../notifications/notify';

export function agentNews(chat: Chat): { notification: Notification; channels: NotificationChannels } {
  const { _id, ownerType, ownerName, ownerClosed, feedback } = chat;
  const isPatient = ownerType === 'patient';
  if (!ownerClosed) {
    const text = `Chat nou ${isPatient ? 'pacient' : 'doctor'}: ${ownerName}`;
    const link = `control-panel/support-chat/all?type=${ownerType}&closed=false`;
    return { notification: { text, link }, channels: { app: true } };
  }
  const icon = ChatFeedbacks.find(({ label }) => label === feedback)?.icon;
  const end = `a încheiat conversația${icon ? ` cu feedback-ul: ${icon}` : ''}`;
  const notification = {
    text: `${isPatient ? 'Pacientul' : 'Doctorul'} ${ownerName} ${end}`,
    link: `control-panel/support-chat/${_id}?type=${ownerType}&closed=true`,
  };
  // Email and push are added only for feedback with a known icon. Otherwise the spread adds
  // nothing and the notice stays in the app.
  return { notification, channels: { app: true, ...(icon && { email: true, push: true }) } };
}
