/*
 * Merges the method and publication signatures of the separate feature modules into two
 * interfaces, and derives the unions of their names. Everything here is a type, so nothing remains
 * at run time. A signature added to one of the extended interfaces reaches the merged interface
 * and the name union by itself, whereas a new interface must be imported and listed in an
 * `extends` clause.
 */
import type { AccountMethods } from './accounts';
import type { ControlPanelMethods } from './control-panel';
import type { OpenConversationMethods } from './conversation';
import type { ConversationMethods, ConversationPublications } from './conversations';
import type { CoreMethods, CorePublications } from './core';
import type { DirectoryMethods, DirectoryPublications } from './directory';
import type { DiscountCodeMethods } from './discount-codes';
import type { DoctorDocumentsMethods, DocumentReviewMethods } from './doctor-documents';
import type { DoctorEditorMethods } from './doctor-editor';
import type { DoctorProfileMethods, DoctorProfilePublications } from './doctor-profile';
import type { DoctorSettingsMethods } from './doctor-settings';
import type { DoctorSignupMethods } from './doctor-signup';
import type { DynamicQuestionsMethods } from './dynamic-questions';
import type { FeedbackMethods } from './feedback';
import type { FeesMethods } from './fees';
import type { MedicalTestMethods, MedicalTestPublications } from './medical-tests';
import type { NewsMethods, NewsPublications } from './news';
import type { NotificationMethods } from './notifications';
import type { PanelListMethods, PanelListPublications } from './panel-lists';
import type { PasswordMethods } from './passwords';
import type { PatientAccountMethods } from './patient-account';
import type { PracticeMethods } from './practice';
import type { ProfileMethods } from './profile';
import type { QuestionHandlingMethods } from './question-handling';
import type { QuestionWizardMethods } from './question-wizard';
import type { ReferralMethods } from './referrals';
import type { SignUpMethods } from './sign-up';
import type { StaffMessageMethods } from './staff-messages';
import type { SupportChatMethods, SupportChatPublications } from './support-chat';
import type { UploadMethods } from './uploads';
import type { UserAdministrationMethods } from './user-administration';
import type { VideoMeetingMethods } from './video-meetings';

/**
 * The features share one flat namespace. If two of the extended interfaces declare the same name
 * with different types, this declaration fails to compile; with identical types they merge without
 * a message. A new method therefore needs a name that no other feature uses.
 */
export interface Methods
  extends
    AccountMethods,
    ControlPanelMethods,
    ConversationMethods,
    CoreMethods,
    DirectoryMethods,
    DiscountCodeMethods,
    DoctorDocumentsMethods,
    DoctorEditorMethods,
    DoctorProfileMethods,
    DoctorSettingsMethods,
    DoctorSignupMethods,
    DynamicQuestionsMethods,
    DocumentReviewMethods,
    FeedbackMethods,
    FeesMethods,
    MedicalTestMethods,
    NewsMethods,
    NotificationMethods,
    OpenConversationMethods,
    PanelListMethods,
    PasswordMethods,
    PatientAccountMethods,
    PracticeMethods,
    ProfileMethods,
    QuestionHandlingMethods,
    QuestionWizardMethods,
    ReferralMethods,
    SignUpMethods,
    StaffMessageMethods,
    SupportChatMethods,
    UploadMethods,
    UserAdministrationMethods,
    VideoMeetingMethods {}

/**
 * Kept apart from `Methods`, so a publication and a method may have the same name without a
 * conflict. The parameters are the arguments of a subscription.
 */
export interface Publications
  extends
    ConversationPublications,
    CorePublications,
    DirectoryPublications,
    DoctorProfilePublications,
    MedicalTestPublications,
    NewsPublications,
    PanelListPublications,
    SupportChatPublications {}

/**
 * For `AccountMethods` alone this would be 'login' | 'logout'. A misspelt name fails to compile
 * wherever this type is required.
 */
export type MethodName = keyof Methods;
/**
 * Includes quoted names such as 'medical-tests', and the keys of `flagPublications`, which arrive
 * through `CorePublications`.
 */
export type PublicationName = keyof Publications;
