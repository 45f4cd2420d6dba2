/*
 * Provides sample values for the patient, the form and the user's environment.
 */
import type { Asker, QuestionForm } from '../../model/records/question-form';
import type { UserEnv } from '../../model/records/user';

export const asker: Asker = {
  nickname: 'Ana Pop',
  anonymous: false,
  age: 30,
  gender: 'female',
  city: 'Iași',
  emotionalState: 1,
  title: 'Tuse',
  isVirtualPractice: false,
  promoCode: '',
  benefitDiscount: false,
  virtualPracticeDiscount: 0,
  userCredits: 0,
};
/**
 * Has a description but no extras and no files, so a single field can be overridden by spreading.
 */
export const blankForm: QuestionForm = {
  ...asker,
  description: 'Tușesc de o lună.',
  priority: false,
  extendedChars: false,
  attachImage: false,
  files: [],
  attachVideo: false,
  medicalTestsInterpretation: false,
  medicalTests: [],
  medicalImagisticsInterpretation: false,
  medicalImagistics: [],
  isFollowUp: false,
  isFreeClarification: false,
};
/**
 * Describes a signed-out visitor. The date is set once, when the module is loaded.
 */
export const userEnv = {
  userId: null,
  date: new Date(),
  appVersion: '1',
  isPhoneApp: false,
} as UserEnv;
