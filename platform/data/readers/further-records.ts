/*
 * Says who may read which field of chats, discount codes, news, flags, invoices, medical tests and
 * settings. A list of parties ends a branch, and an object goes one level deeper, in the form that
 * `partFor` expects. The trees decide about fields, not about records: `isPublic` of a news item
 * is a field to read here, not a condition.
 */
import type { Chat } from '../../../model/records/chat';
import type { DiscountCode } from '../../../model/records/discount-code';
import type { DoctorsNewsItem } from '../../../model/records/doctors-news-item';
import type { FeatureFlag } from '../../../model/records/feature-flag';
import type { Invoice } from '../../../model/records/invoice';
import type { BilingualText, InterpretationType, MedicalTest } from '../../../model/records/medical-test';
import type { SettingsRecord } from '../../../model/records/settings-record';
import { doctor, everybody, FieldPermissions, owner, readBy, staff } from './readers';

/**
 * No party but the owner is named, so `partFor` gives undefined for `doctor` and `others`.
 * `onlineUsers` has `each` because its keys are free.
 */
export const chat: FieldPermissions<Chat> = {
  ...readBy(owner, ['_id', 'ownerId', 'ownerType', 'ownerName', 'ownerEmail', 'ownerAvatar', 'members']),
  ...readBy(owner, ['read', 'closed', 'ownerClosed', 'feedback', 'createdAt']),
  messages: readBy(owner, ['userId', 'text', 'type', 'fileId', 'createdAt', 'read', 'agentName', 'chatId']),
  onlineUsers: { each: owner },
  // Only support agents may see unsent text.
  typingUsers: staff,
};

/**
 * Whoever looks up a code learns what it is worth; whose it is and how it is limited stay with
 * staff.
 */
export const code: FieldPermissions<DiscountCode> = {
  ...readBy(everybody, ['_id', 'code', 'discountType', 'valueType', 'value']),
  ...readBy(staff, ['ownerId', 'ownerName', 'createdAt', 'active', 'targetQuestionType', 'usageLimitGlobal']),
  ...readBy(staff, ['usageLimitPerUser', 'targetUserId', 'targetDoctorId', 'expiresAt', 'usages']),
};

/**
 * The parties `owner` and `others` get no news item at all, not even its id.
 */
export const newsItem: FieldPermissions<DoctorsNewsItem> = readBy(doctor, [
  '_id',
  'title',
  'meta',
  'content',
  'isPublic',
  'appVersion',
  'createdAt',
]);

export const flag: FieldPermissions<FeatureFlag> = readBy(everybody, [
  '_id',
  'name',
  'label',
  'active',
  'categories',
]);

export const invoice: FieldPermissions<Invoice> = {
  ...readBy(owner, ['_id', 'number', 'createdAt', 'transaction', 'question', 'base', 'index', 'owner']),
  ...readBy(owner, ['fullName', 'city', 'location', 'type', 'price', 'vat']),
};

const name: FieldPermissions<BilingualText> = { ro: everybody, en: everybody };
/**
 * The price is public, but `fee` is for doctors.
 */
const interpretation: FieldPermissions<InterpretationType> = {
  ...readBy(everybody, ['_id', 'icon']),
  name,
  price: { ro: everybody, en: everybody },
  fee: doctor,
};
/**
 * The same `interpretation` tree applies at the top and inside a variant, so the fee is hidden in
 * both places.
 */
export const medicalTest: FieldPermissions<MedicalTest> = {
  _id: everybody,
  index: everybody,
  name,
  subtypes: { _id: everybody, index: everybody, name },
  interpretation,
  variants: { _id: everybody, name: everybody, interpretation, doctorsList: everybody },
};

type SettingsName = SettingsRecord['name'];
const settingsHead = { _id: everybody, name: everybody };
/**
 * Indexed by the `name` of a settings record, so each tree has to match the fields of that very
 * variant. `each` stands for a level with free keys: `mappings` has two, so `{ a: { b: 'x' } }`
 * passes whole. In `dynamic_doctors_groups` even `_id` is for staff, so `partFor` gives undefined
 * for each party.
 */
export const settings: {
  [Name in SettingsName]: FieldPermissions<Extract<SettingsRecord, { name: Name }>>;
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
