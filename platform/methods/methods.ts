/*
 * Joins the method groups and the publication groups of the platform into two tables, each keyed
 * by the name that a client sends. The groups are merged with spreads, and the result is compared
 * with the contract types at compile time. A new method therefore needs an entry in the contract
 * and in a group that is spread here. If its arguments can carry a file or a whole page, its name
 * also belongs in fileMethods, which is a separate list that the merge doesn't fill.
 */
import type { MethodName, Methods, Publications } from '../../model/contract/contract';
import type { Handlers, PublicationHandlers, TakingAll } from '../ddp/handlers';
import { accountMethods } from './accounts';
import { controlPanelMethods } from './control-panel';
import { openConversationMethods } from './conversation';
import { conversationMethods, conversationPublications } from './conversations';
import { coreMethods, corePublications } from './core';
import { directoryMethods, directoryPublications } from './directory';
import { discountCodeMethods } from './discount-codes';
import { doctorDocumentsMethods } from './doctor-documents';
import { doctorEditorMethods } from './doctor-editor';
import { doctorProfileMethods, doctorProfilePublications } from './doctor-profile';
import { doctorSettingsMethods } from './doctor-settings';
import { doctorSignupMethods } from './doctor-signup';
import { dynamicQuestionsMethods } from './dynamic-questions';
import { documentReviewMethods } from './document-review';
import { feedbackMethods } from './feedback';
import { feesMethods } from './fees';
import { medicalTestMethods, medicalTestPublications } from './medical-tests';
import { newsMethods, newsPublications } from './news';
import { notificationMethods } from './notifications';
import { panelListMethods, panelListPublications } from './panel-lists';
import { passwordMethods } from './passwords';
import { patientAccountMethods } from './patient-account';
import { practiceMethods } from './practice';
import { profileMethods } from './profile';
import { questionHandlingMethods } from './question-handling';
import { questionWizardMethods } from './question-wizard';
import { referralMethods } from './referrals';
import { signUpMethods } from './sign-up';
import { staffMessageMethods } from './staff-messages';
import { supportChatMethods, supportChatPublications } from './support-chat';
import { uploadMethods } from './uploads';
import { userAdministrationMethods } from './user-administration';
import { videoMeetingMethods } from './video-meetings';

/**
 * Method names must be unique across the groups. With a spread, a later group silently replaces a
 * method of the same name from an earlier one, and the order below would decide which one runs.
 */
const allMethods = {
  ...accountMethods,
  ...controlPanelMethods,
  ...conversationMethods,
  ...coreMethods,
  ...directoryMethods,
  ...discountCodeMethods,
  ...doctorDocumentsMethods,
  ...doctorEditorMethods,
  ...doctorProfileMethods,
  ...doctorSettingsMethods,
  ...doctorSignupMethods,
  ...dynamicQuestionsMethods,
  ...documentReviewMethods,
  ...feedbackMethods,
  ...feesMethods,
  ...medicalTestMethods,
  ...newsMethods,
  ...notificationMethods,
  ...openConversationMethods,
  ...panelListMethods,
  ...passwordMethods,
  ...patientAccountMethods,
  ...practiceMethods,
  ...profileMethods,
  ...questionHandlingMethods,
  ...questionWizardMethods,
  ...referralMethods,
  ...signUpMethods,
  ...staffMessageMethods,
  ...supportChatMethods,
  ...uploadMethods,
  ...userAdministrationMethods,
  ...videoMeetingMethods,
};
/**
 * allMethods is a constant of its own so that its exact inferred type can be given to TakingAll.
 * The annotation then widens the exported table to the contract's handler type, which is what
 * importers see. Annotating allMethods directly would lose the exact type before the check.
 */
export const methods: Handlers<Methods> = allMethods satisfies TakingAll<Methods, typeof allMethods>;

/** Names of the methods whose arguments may contain a file or a whole HTML page. */
export const fileMethods: ReadonlySet<string> = new Set<MethodName>([
  'addFileToChat',
  'addNews',
  'cashOutDoctorFee',
  'createDoctorUser',
  'updateAdminProfile',
  'updateDoctorProfile',
  'updateNews',
  'updatePatientProfile',
  'uploadDoctorDocument',
  'uploadInvoice',
]);

/**
 * The same rule holds as for the methods: if two groups used one publication name, the later
 * spread would win without an error at run time.
 */
const allPublications = {
  ...conversationPublications,
  ...corePublications,
  ...directoryPublications,
  ...doctorProfilePublications,
  ...medicalTestPublications,
  ...newsPublications,
  ...panelListPublications,
  ...supportChatPublications,
};
/**
 * Checked in the same two steps as methods, first with the exact type and then widened for
 * importers.
 */
export const publications: PublicationHandlers<Publications> = allPublications satisfies TakingAll<
  Publications,
  typeof allPublications
>;
