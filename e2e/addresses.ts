/*
 * Maps route paths to sample URLs and sorts these URLs by the role that opens them. A plain array
 * in `addresses` holds pages for visitors and patients, while an object with a `doctor` or `admin`
 * key reserves its URLs for that role. `pagesOf` is computed once when the module loads: the
 * arrays are flattened and split by `isPrivate`, the role objects are gathered separately, and a
 * few pages are added by hand. The shape of an entry therefore decides which role's list its URLs
 * end up in.
 */
import { cardiologist, demoId } from '../platform/demo/demo-values';

/**
 * Derives the address from a question's title in the demo data, so a title in the table has to
 * match the one passed to `demoId` elsewhere. The result has no leading slash, like the other
 * addresses here; `isPrivate` matches from the first character and would answer false for
 * `/conversations/…`.
 */
export const conversation = (question: string) => `conversations/${demoId(question)}`;

/** Example URLs of each route, by the route's path in `frame/routes.ts`. */
export const addresses: Record<string, string[] | { doctor: string[] } | { admin: string[] }> = {
  ':state': [
    'doctors/overview(needToLogin:open-needToLogin-modal)',
    'doctors/overview(modal:open-modal)',
    'doctors/overview(videoConsultation:open-modal)',
  ],
  conversations: ['conversations', 'conversations?search=nothing-like-it'],
  'conversations/:questionId': [
    'plată eșuată',
    'plată returnată',
    'palpitații',
    'eczemă',
    'reflux, întrebare suplimentară',
    'expirată',
    'încheiată',
    'consultație la distanță',
    'consultație video',
  ].map(conversation),
  'video-meeting/:roomName': ['video-meeting/room'],
  'questions-and-answers': ['questions-and-answers'],
  'questions-and-answers/:questionId': [`questions-and-answers/${demoId('câine')}`],
  'questions-and-answers/:questionId/:title': [`questions-and-answers/${demoId('câine')}/azor`],
  'doctors/:doctorId': [
    'doctors/overview',
    'doctors/overview?specialty=Cardiologie',
    'doctors/overview?isSearching=true&search=card',
    'doctors/auto',
    'doctors/dynamic?specialty=Cardiologie',
    'doctors/interpret-medical-test',
    'doctors/100%',
    `doctors/${cardiologist}`,
  ],
  'doctors/:doctorId/:doctorName': [`doctors/${cardiologist}/ana.padureanu`],
  login: ['login', 'login?drServiceLoginError=true', 'login?nameError=true'],
  'login/:selectedDoctor': [`login/${cardiologist}`],
  'login/:selectedDoctor/:virtualPracticeUsername': [`login/${cardiologist}/ana.padureanu`],
  signup: ['signup'],
  'signup/:selectedDoctor': [`signup/${cardiologist}`],
  'signup/:selectedDoctor/:virtualPracticeUsername': [`signup/${cardiologist}/ana.padureanu`],
  'doctor-signup': ['doctor-signup'],
  'verify-mail/:token': ['verify-mail/x?token=x'],
  'reset-password/:token': ['reset-password/x'],
  doctor: { doctor: ['doctor'] },
  'dr/:virtualPracticeUsername': ['dr/ana.padureanu', 'dr/nobody'],
  profile: ['profile'],
  overview: ['profile/overview'],
  'overview/:selectedDoctor': [`profile/overview/${cardiologist}`],
  'overview/:selectedDoctor/:virtualPracticeUsername': [`profile/overview/${cardiologist}/ana.padureanu`],
  'doctor-public-profile': { doctor: ['profile/doctor-public-profile'] },
  'video-meetings-schedule': { doctor: ['profile/video-meetings-schedule'] },
  'change-password': ['profile/change-password'],
  'marketing-communication': ['profile/marketing-communication'],
  'edit-patient': ['profile/edit-patient'],
  'edit-admin': { admin: ['profile/edit-admin'] },
  wallet: ['profile/wallet'],
  'ambassador-referral': ['profile/ambassador-referral'],
  'doctor-referral': { doctor: ['profile/doctor-referral'] },
  news: { doctor: ['profile/news'] },
  'doctor-intro': { doctor: ['profile/doctor-intro'] },
  documents: { doctor: ['profile/documents'] },
  'doctor-fees': { doctor: ['profile/doctor-fees'] },
  'doctor-feedbacks': { doctor: ['profile/doctor-feedbacks'] },
  'doctor-virtual-practice-settings': { doctor: ['profile/doctor-virtual-practice-settings'] },
  'doctor-virtual-practice-share': { doctor: ['profile/doctor-virtual-practice-share'] },
  'edit-medical-tests': { doctor: ['profile/edit-medical-tests'] },
  'edit-doctor': { doctor: ['profile/edit-doctor'] },
  'doctor-edit-profile': { doctor: ['doctor-edit-profile'] },
  notifications: ['notifications'],
  'control-panel': { admin: ['control-panel'] },
  help: { doctor: ['help'] },
  'help/chat': ['help/chat'],
  'support-chat/:chatId': {
    admin: ['control-panel/support-chat/all', `control-panel/support-chat/${demoId('chat rambursare')}`],
  },
  tasks: {
    admin: ['', '?type=documents', '?type=transfers', '?type=identityCards', '?type=feedbacksToApprove'].map(
      (query) => `control-panel/tasks${query}`,
    ),
  },
  questions: { admin: ['control-panel/questions', 'control-panel/questions?assigned=all&answered=all'] },
  dashboard: { admin: ['control-panel/dashboard'] },
  users: { admin: ['control-panel/users', 'control-panel/users?role=doctor&activated=true'] },
  'discount-codes': { admin: ['control-panel/discount-codes?type=MARKETING'] },
  'medical-tests': { admin: ['control-panel/medical-tests'] },
  'scheduled-events': { admin: ['control-panel/scheduled-events'] },
  invoices: { admin: ['control-panel/invoices'] },
  'dynamic-questions': { admin: ['control-panel/dynamic-questions'] },
  'video-meetings': { admin: ['control-panel/video-meetings'] },
  features: { admin: ['control-panel/features'] },
  '': [''],
  '**': ['nowhere'],
};

/**
 * Only the values are kept, because the route paths serve as labels. The `'doctor' in some` and
 * `'admin' in some` tests below also run on the plain arrays, which have no such property and so
 * contribute nothing.
 */
const all = Object.values(addresses);
/**
 * Role objects become empty lists here: `help: { doctor: ['help'] }` adds nothing, while
 * `'help/chat': ['help/chat']` adds one address. This keeps role pages out of both the visitor and
 * the patient list.
 */
const open = all.flatMap((some) => (Array.isArray(some) ? some : []));
/**
 * Tests prefixes, not whole path segments. `questions` therefore also covers
 * `questions-and-answers/…`, which puts these pages in the patient list and not in the visitor
 * list. The empty address of the start page and `nowhere` match no prefix and go to visitors. A
 * new array entry whose address begins with one of these words moves to patients without further
 * changes.
 */
const isPrivate = (address: string) => /^(conversations|profile|notifications|questions|help)/.test(address);

/** The URLs that tests open for each role. */
export const pagesOf = {
  visitor: open.filter((address) => !isPrivate(address)),
  patient: [
    ...open.filter(isPrivate),
    // Public pages that look different for signed-in patients.
    'doctors/overview(videoConsultation:open-modal)',
    `doctors/${cardiologist}`,
  ],
  doctor: [
    ...['palpitații', 'tensiune'].map(conversation),
    'conversations',
    'profile',
    ...all.flatMap((some) => ('doctor' in some ? some.doctor : [])),
  ],
  admin: ['profile', ...all.flatMap((some) => ('admin' in some ? some.admin : []))],
};
