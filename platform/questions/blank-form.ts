import type { QuestionForm } from '../../model/records/question-form';
import type { UserEnv } from '../../model/records/user';

/** For tests: what a patient fills in at least. */
export const blankForm: QuestionForm = {
  nickname: 'Ana Pop',
  anonymous: false,
  age: 30,
  gender: 'female',
  city: 'Iași',
  emotionalState: 1,
  title: 'Tuse',
  description: 'Tușesc de o lună.',
  isVirtualPractice: false,
  promoCode: '',
  benefitDiscount: false,
  virtualPracticeDiscount: 0,
  userCredits: 0,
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
export const userEnv = {
  userId: null,
  date: new Date(),
  appVersion: '1',
  isPhoneApp: false,
} as UserEnv;
