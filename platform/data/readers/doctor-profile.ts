/*
 * Lists who may read each field of a doctor's profile. The smaller trees for prices, practice,
 * documents and contract are joined in `doctorProfile`, which has the form that `partFor` walks
 * along with a record. A branch in which a party may read nothing is left out for that party as a
 * whole. The types demand an entry for each field, so a new field of the record doesn't compile
 * until its readers are decided.
 */
import type {
  ContractAddress,
  DoctorContract,
  DoctorDocument,
  DoctorIdentityCard,
  DoctorProfile,
  FeeTransfer,
  PriceSettings,
  RemoteConsultationOption,
  VirtualPracticeSettings,
} from '../../../model/records/doctor-profile';
import { everybody, FieldPermissions, owner, readBy, staff } from './readers';

/**
 * Prices go to everybody and fees to the owner: a visitor gets `basePrice`, but no `baseFee` key
 * at all.
 */
const priceSettings: FieldPermissions<PriceSettings> = {
  ...readBy(everybody, ['basePrice', 'followupPrice', 'videoConsultationBasePrice']),
  ...readBy(everybody, ['videoMeetingBasePrice', 'videoMeetingFollowupPrice']),
  ...readBy(owner, ['baseFee', 'followupFee', 'videoMeetingFee', 'videoMeetingFollowupFee']),
};

/**
 * Serves for phone and video calls alike, so a change here opens or hides the field in both.
 */
const remoteConsultation: FieldPermissions<RemoteConsultationOption> = readBy(everybody, [
  'enabled',
  'price',
  'duration',
]);
const virtualPractice: FieldPermissions<VirtualPracticeSettings> = {
  ...readBy(everybody, ['enabled', 'status', 'username', 'description', 'basePrice', 'followupPrice']),
  // Everybody may read the discount codes, because the client checks the code that a patient types.
  discountCodes: { code: everybody, discount: everybody, active: everybody, usages: owner },
  remoteConsultation: { phoneCall: remoteConsultation, videoCall: remoteConsultation },
};

/**
 * Describes a single transfer; `partOf` applies the tree to each item where the value is an array.
 */
const feeTransfers: FieldPermissions<FeeTransfer> = {
  ...readBy(owner, ['date', 'amount', 'netAmount', 'taxPercentage', 'contractType', 'verified', 'committed']),
  ...readBy(owner, ['committedDate']),
  invoiceData: { fileId: owner, fileType: owner, numberOfQuestions: owner, startingDate: owner },
};

/**
 * Used under `each`, because the documents are keyed by names that the type doesn't list.
 */
const document: FieldPermissions<DoctorDocument> = {
  ...readBy(owner, ['type', 'fileId', 'expiryDate', 'verified', 'required', 'contractType', 'IBAN']),
  ...readBy(owner, ['IBANUpdatedAt', 'legalEntityName']),
};

/**
 * Shared by the identity card and by both persons of the contract, so a field that is opened here
 * is opened in three places.
 */
const address: FieldPermissions<ContractAddress> = readBy(owner, [
  'locality',
  'street',
  'number',
  'unit',
  'stair',
  'floor',
  'apartment',
]);
/**
 * No entry goes beyond `owner`, so the other parties don't even get an `identityCard` key.
 */
const identityCard: FieldPermissions<DoctorIdentityCard> = {
  ...readBy(owner, ['lastName', 'firstName', 'serie', 'nr', 'cnp', 'issuedBy', 'validityStart']),
  ...readBy(owner, ['validityEnd']),
  address,
};
/**
 * The nested branches are for the owner too, addresses included. A single field opened to
 * `everybody` would make the contract appear for visitors, with just that field in it.
 */
const contract: FieldPermissions<DoctorContract> = {
  ...readBy(owner, ['contractDate', 'doctorSpeciality']),
  legalPerson: {
    ...readBy(owner, ['position', 'name', 'onrc', 'cuiCif', 'iban', 'bank']),
    address,
  },
  legalRepresentative: {
    ...readBy(owner, ['position', 'lastName', 'firstName', 'serie', 'nr', 'cnp', 'issuedBy', 'name']),
    ...readBy(owner, ['ciSeries', 'ciNumber']),
    address,
  },
};

/**
 * `staff` on `onboarding` hides that branch from the doctor as well. Neighbouring fields can
 * differ: of `activity: { helped: 5, thumbsUps: 4 }` a visitor gets `{ helped: 5 }`, and in
 * `currentWorkPlace` the address is public but the phone is not. So check each name when moving
 * fields between the lists.
 */
export const doctorProfile: FieldPermissions<DoctorProfile> = {
  ...readBy(everybody, ['prefix', 'firstName', 'lastName', 'titlePrefix', 'titleCategory', 'category']),
  ...readBy(everybody, ['supraCategory', 'profilePicture', 'about', 'status', 'verified', 'hidden']),
  ...readBy(everybody, ['freeAnswer', 'videoMeeting']),
  ...readBy(owner, ['specialityIndex', 'location', 'phone', 'linkedInConsent', 'editProfileFreeze']),
  ...readBy(owner, ['forceShowContract', 'activeContractDocument', 'unreadNewsCount', 'referralCodeSeen']),
  onboarding: staff,
  summary: { specialty: everybody, title: everybody, experience: everybody },
  social: { linkedInUrl: everybody, personalWebsiteUrl: everybody },
  currentWorkPlace: {
    ...readBy(everybody, ['workplace', 'address']),
    ...readBy(owner, ['googleMaps', 'phone', 'website']),
  },
  workExperience: { workplace: everybody, position: everybody, startDate: everybody, endDate: everybody },
  education: { university: everybody, degree: everybody, startDate: everybody, endDate: everybody },
  papers: { title: everybody, authors: everybody },
  conferences: { name: everybody, organizer: everybody, location: everybody },
  certifications: { title: everybody, issuer: everybody },
  memberships: { institution: everybody },
  medicalArticles: { title: everybody, url: everybody },
  priceSettings,
  virtualPractice,
  badges: {
    greatFeedback: { thumbsRatio: everybody, enabled: everybody },
    fastResponses: { meanResponseTime: everybody },
    manyPatients: { noPatients: everybody },
  },
  activity: { helped: everybody, thumbsUps: owner, thumbsDowns: owner, endorsements: owner, thanks: owner },
  feedbacks: {
    ...readBy(owner, ['questionId', 'answerIndex', 'createdAt', 'nickname', 'userFeedbackText']),
    ...readBy(owner, ['enchantedFeedbackText', 'visibleToAll', 'feedbackImage']),
  },
  medicalTests: readBy(everybody, [
    'medicalTestTypeId',
    'variant',
    'interpretationTypeIds',
    'medicalTestSubtypeIds',
  ]),
  feeTransfers,
  documents: { each: document },
  identityCard,
  contract,
  appRatingReview: { rated: owner, lastPrompt: owner },
};
