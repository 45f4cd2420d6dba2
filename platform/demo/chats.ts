/*
 * Creates the demo's support chats, two with a patient and one with a doctor, from short lists of
 * lines. One helper turns each list into a whole chat record, and the fields given beside the list
 * override the helper's defaults.
 */
import type { Chat } from '../../model/records/chat';
import { cardiologist, demoId, Times } from './demo-values';
import { admin, maria } from './people';

const agentName = 'Irina';

/**
 * Lines go from oldest to newest, so the hours fall: 339.9 after 340 is six minutes later.
 */
type Line = [text: string, hoursAgo: number, asAgent?: boolean];

export function demoChats({ hoursAgo }: Times): Chat[] {
  // `lines` must not be empty, since the first one dates the chat. The name determines the id, so
  // two chats must not share one.
  const chat = (name: string, ownerId: string, lines: Line[], more: Partial<Chat>): Chat => {
    const _id = demoId(`chat ${name}`);
    // Messages are read except the last, unless `more` marks the chat as read. `rambursare` has
    // three lines and no `read`, so messages 0 and 1 are read and message 2 is not.
    return {
      _id,
      ownerId,
      ownerType: 'patient',
      members: [ownerId, admin],
      createdAt: hoursAgo(lines[0]![1]),
      read: false,
      closed: false,
      ownerClosed: false,
      onlineUsers: {},
      typingUsers: {},
      messages: lines.map(([text, at, asAgent], index) => ({
        chatId: _id,
        userId: asAgent ? admin : ownerId,
        ...(asAgent && { agentName }),
        type: 'text',
        text,
        createdAt: hoursAgo(at),
        read: !!more.read || index < lines.length - 1,
      })),
      ...more,
    };
  };
  const fromMaria = { ownerName: 'Maria Popa', ownerEmail: 'maria@example.org' };

  return [
    chat(
      'factură',
      maria,
      [
        ['Bună ziua! Unde găsesc factura?', 340],
        ['Bună, Maria! În conversație, sub detaliile plății.', 339.9, true],
        ['Am găsit-o, mulțumesc!', 339.8],
      ],
      { ...fromMaria, read: true, closed: true, ownerClosed: true, feedback: 'delighted' },
    ),
    chat(
      'rambursare',
      maria,
      [
        ['Bună ziua! Când ajung banii înapoi pe card?', 1.5],
        ['Bună, Maria! Verific imediat.', 1.4, true],
        ['Vă mulțumesc. Este vorba despre întrebarea către neurolog.', 1.3],
      ],
      fromMaria,
    ),
    chat(
      'onorarii',
      cardiologist,
      [
        ['Bună! Pot încărca factura și ca fotografie?', 50],
        ['Bună ziua! Da, dacă se citește bine.', 49, true],
      ],
      {
        ownerType: 'doctor',
        ownerName: 'Ana Pădureanu',
        ownerEmail: 'ana.padureanu@example.org',
        ownerAvatar: '/profile-picture/doctors/portrait-01.svg',
        read: true,
        closed: true,
        ownerClosed: true,
        feedback: 'happy',
      },
    ),
  ];
}
