import type { Chat } from '../../../model/records/chat';
import type { DiscountCode } from '../../../model/records/discount-code';
import type { DoctorsNewsItem } from '../../../model/records/doctors-news-item';
import type { FeatureFlag } from '../../../model/records/feature-flag';
import type { Invoice } from '../../../model/records/invoice';
import type { BilingualText, InterpretationType, MedicalTest } from '../../../model/records/medical-test';
import type { SettingsRecord } from '../../../model/records/settings-record';
import { doctor, everybody, FieldReaders, owner, staff } from './readers';

export const chat: FieldReaders<Chat> = {
  _id: owner,
  ownerId: owner,
  ownerType: owner,
  ownerName: owner,
  ownerEmail: owner,
  ownerAvatar: owner,
  members: owner,
  messages: {
    userId: owner,
    text: owner,
    type: owner,
    fileId: owner,
    createdAt: owner,
    read: owner,
    agentName: owner,
    chatId: owner,
  },
  read: owner,
  closed: owner,
  ownerClosed: owner,
  feedback: owner,
  onlineUsers: { each: owner },
  // What the agents are typing is theirs until they send it.
  typingUsers: staff,
  createdAt: owner,
};

export const code: FieldReaders<DiscountCode> = {
  _id: everybody,
  code: everybody,
  ownerId: staff,
  ownerName: staff,
  createdAt: staff,
  active: staff,
  discountType: everybody,
  valueType: everybody,
  value: everybody,
  targetQuestionType: staff,
  usageLimitGlobal: staff,
  usageLimitPerUser: staff,
  targetUserId: staff,
  targetDoctorId: staff,
  expiresAt: staff,
  usages: staff,
};

export const newsItem: FieldReaders<DoctorsNewsItem> = {
  _id: doctor,
  title: doctor,
  meta: doctor,
  content: doctor,
  isPublic: doctor,
  appVersion: doctor,
  createdAt: doctor,
};

export const flag: FieldReaders<FeatureFlag> = {
  _id: everybody,
  name: everybody,
  label: everybody,
  active: everybody,
  categories: everybody,
};

export const invoice: FieldReaders<Invoice> = {
  _id: owner,
  number: owner,
  createdAt: owner,
  transaction: owner,
  question: owner,
  base: owner,
  index: owner,
  owner: owner,
  fullName: owner,
  city: owner,
  location: owner,
  type: owner,
  price: owner,
  vat: owner,
};

const name: FieldReaders<BilingualText> = { ro: everybody, en: everybody };
const interpretation: FieldReaders<InterpretationType> = {
  _id: everybody,
  name,
  price: { ro: everybody, en: everybody },
  // What they are paid for it.
  fee: doctor,
  icon: everybody,
};
export const medicalTest: FieldReaders<MedicalTest> = {
  _id: everybody,
  index: everybody,
  name,
  subtypes: { _id: everybody, index: everybody, name },
  interpretation,
  variants: { _id: everybody, name: everybody, interpretation, doctorsList: everybody },
};

type SettingsName = SettingsRecord['name'];
const settingsHead = { _id: everybody, name: everybody };
export const settings: {
  [Name in SettingsName]: FieldReaders<Extract<SettingsRecord, { name: Name }>>;
} = {
  'referral-settings': { ...settingsHead, rewardValue: everybody, discountValue: everybody },
  dynamic_questions_categories: {
    ...settingsHead,
    categories: { each: everybody },
    categories_response_time: { each: everybody },
  },
  'faq-settings': {
    ...settingsHead,
    patient: { question: everybody, answer: everybody },
    doctor: { question: everybody, answer: everybody },
  },
  'specialties-mappings': { ...settingsHead, mappings: { each: { each: everybody } } },
  dynamic_doctors_groups: { _id: staff, name: staff, categories: staff },
};
