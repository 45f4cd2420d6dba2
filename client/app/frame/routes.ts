import { inject, Type } from '@angular/core';
import { Route, Router, Routes } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { EmptyComponent } from './empty';
import { adminGuard } from './guards/admin.guard';
import { authGuard } from './guards/auth.guard';
import { deactivatedDoctorGuard } from './guards/deactivated-doctor.guard';
import { latestQuestionGuard } from './guards/latest-question.guard';
import { pendingChangesGuard } from './guards/pending-changes.guard';
import { tokenLoginGuard } from './guards/token-login.guard';

const START_PAGE = 'doctors/:doctorId';

/** Lets every screen but the start page open together with its texts in the reader's language. */
const withTexts = (routes: Routes): Routes =>
  routes.map((route) => {
    const { path, children, loadComponent } = route;
    const changes: Partial<Route> = {};
    if (children) changes.children = withTexts(children);
    if (loadComponent && path !== START_PAGE) {
      changes.loadComponent = async () => {
        const texts = inject(TranslateService).loadAll();
        const screen = await loadComponent();
        await texts;
        return screen as Type<unknown>;
      };
    }
    return { ...route, ...changes };
  });

/**
 * Every address of the client. Screens load when they are opened. Those without a title here set their own with
 * `HelpersService.setMetaTags`.
 */
export const ROUTES: Routes = withTexts([
  {
    path: ':state',
    outlet: 'needToLogin',
    loadComponent: () => import('@app/accounts/need-to-login').then((file) => file.NeedToLoginComponent),
  },
  {
    path: ':state',
    outlet: 'modal',
    canDeactivate: [pendingChangesGuard],
    loadComponent: () =>
      import('@app/question-wizard/ask-question').then((file) => file.AskQuestionComponent),
  },
  {
    path: ':state',
    outlet: 'videoConsultation',
    loadComponent: () =>
      import('@app/consultations/video-consultation').then((file) => file.VideoConsultationComponent),
  },
  {
    path: 'conversations',
    canActivate: [authGuard],
    loadComponent: () =>
      import('@app/conversations/conversations-list').then((file) => file.ConversationsListComponent),
  },
  {
    path: 'conversations/:questionId',
    canActivate: [latestQuestionGuard, authGuard],
    loadComponent: () => import('@app/conversation/conversation').then((file) => file.ConversationComponent),
  },
  {
    path: 'video-meeting/:roomName',
    title: 'Consultație video | Kelvora',
    canDeactivate: [pendingChangesGuard],
    loadComponent: () =>
      import('@app/video-meetings/video-meeting-call').then((file) => file.VideoMeetingCallComponent),
  },
  { path: 'questions-and-answers', pathMatch: 'full', redirectTo: 'conversations' },
  ...['questions-and-answers/:questionId', 'questions-and-answers/:questionId/:title'].map((path) => ({
    path,
    pathMatch: 'full' as const,
    redirectTo: 'conversations/:questionId',
  })),
  {
    path: 'doctors/:doctorId',
    canActivate: [tokenLoginGuard, deactivatedDoctorGuard],
    loadComponent: () => import('@app/directory/doctors').then((file) => file.DoctorsComponent),
  },
  {
    path: 'doctors/:doctorId/:doctorName',
    loadComponent: () => import('@app/directory/doctors').then((file) => file.DoctorsComponent),
  },
  ...['login', 'login/:selectedDoctor', 'login/:selectedDoctor/:virtualPracticeUsername'].map((path) => ({
    path,
    loadComponent: () => import('@app/accounts/signup-page').then((file) => file.SignupPageComponent),
  })),
  ...['signup', 'signup/:selectedDoctor', 'signup/:selectedDoctor/:virtualPracticeUsername'].map((path) => ({
    path,
    loadComponent: () => import('@app/accounts/signup-finish').then((file) => file.SignupFinishComponent),
  })),
  {
    path: 'doctor-signup',
    loadComponent: () => import('@app/accounts/doctor-signup').then((file) => file.DoctorSignupComponent),
  },
  {
    path: 'verify-mail/:token',
    title: 'Verificare email | Kelvora',
    loadComponent: () =>
      import('@app/accounts/email-verification').then((file) => file.EmailVerificationComponent),
  },
  {
    path: 'reset-password/:token',
    title: 'Resetare parolă | Kelvora',
    loadComponent: () => import('@app/accounts/password-reset').then((file) => file.PasswordResetComponent),
  },
  { path: 'doctor', loadComponent: () => import('./doctor').then((file) => file.DoctorComponent) },
  {
    path: 'dr/:virtualPracticeUsername',
    loadComponent: () =>
      import('@app/doctor-profile/virtual-practice').then((file) => file.VirtualPracticeComponent),
  },
  {
    path: 'profile',
    canActivate: [authGuard],
    loadComponent: () => import('@app/profile/user-profile').then((file) => file.UserProfileComponent),
    children: [
      { path: '', pathMatch: 'full', redirectTo: 'overview' },
      { path: 'overview', component: EmptyComponent },
      { path: 'overview/:selectedDoctor', title: 'Profil | Kelvora', component: EmptyComponent },
      {
        path: 'overview/:selectedDoctor/:virtualPracticeUsername',
        title: 'Profil | Kelvora',
        component: EmptyComponent,
      },
      {
        path: 'doctor-public-profile',
        loadComponent: () =>
          import('@app/doctor-profile/doctor-profile').then((file) => file.DoctorProfileComponent),
      },
      {
        path: 'change-password',
        title: 'Schimbare parolă | Kelvora',
        loadComponent: () =>
          import('@app/profile/password-change').then((file) => file.PasswordChangeComponent),
      },
      {
        path: 'video-meetings-schedule',
        title: 'Consultații video | Kelvora',
        canDeactivate: [pendingChangesGuard],
        loadComponent: () =>
          import('@app/video-meetings/schedule/doctor-video-meetings-schedule').then(
            (file) => file.DoctorVideoMeetingsScheduleComponent,
          ),
      },
      {
        path: 'marketing-communication',
        title: 'Preferințe notificări | Kelvora',
        loadComponent: () =>
          import('@app/profile/marketing-communication').then((file) => file.MarketingCommunicationComponent),
      },
      {
        path: 'edit-doctor',
        title: 'Editare profil | Kelvora',
        canDeactivate: [pendingChangesGuard],
        loadComponent: () =>
          import('@app/doctor-editor/doctor-edit-profile').then((file) => file.DoctorEditProfileComponent),
      },
      {
        path: 'edit-medical-tests',
        title: 'Interpretare analize | Kelvora',
        loadComponent: () =>
          import('@app/doctor-editor/doctor-edit-medical-tests').then(
            (file) => file.DoctorEditMedicalTestsComponent,
          ),
      },
      {
        path: 'doctor-intro',
        title: 'Info | Kelvora',
        loadComponent: () =>
          import('@app/doctor-account/doctor-intro').then((file) => file.DoctorIntroComponent),
      },
      {
        path: 'news',
        title: 'Noutăți | Kelvora',
        loadComponent: () =>
          import('@app/doctor-account/doctors-news').then((file) => file.DoctorsNewsComponent),
      },
      {
        path: 'documents',
        title: 'Documente | Kelvora',
        loadComponent: () =>
          import('@app/doctor-account/doctor-onboarding').then((file) => file.DoctorOnboardingComponent),
      },
      {
        path: 'doctor-fees',
        title: 'Onorarii | Kelvora',
        loadComponent: () =>
          import('@app/doctor-account/doctor-fees').then((file) => file.DoctorFeesComponent),
      },
      {
        path: 'edit-patient',
        title: 'Editare profil | Kelvora',
        loadComponent: () =>
          import('@app/patient-account/patient-edit-profile').then(
            (file) => file.PatientEditProfileComponent,
          ),
      },
      {
        path: 'edit-admin',
        title: 'Editare profil | Kelvora',
        loadComponent: () =>
          import('@app/control-panel/admin-edit-profile').then((file) => file.AdminEditProfileComponent),
      },
      {
        path: 'wallet',
        title: 'Portofel | Kelvora',
        loadComponent: () => import('@app/patient-account/wallet').then((file) => file.WalletComponent),
      },
      {
        path: 'ambassador-referral',
        title: 'Invită oameni | Kelvora',
        loadComponent: () =>
          import('@app/patient-account/ambassador-referral').then((file) => file.AmbassadorReferralComponent),
      },
      {
        path: 'doctor-feedbacks',
        title: 'Testimoniale | Kelvora',
        loadComponent: () =>
          import('@app/doctor-editor/doctor-feedbacks').then((file) => file.DoctorFeedbacksComponent),
      },
      {
        path: 'doctor-virtual-practice-share',
        title: 'Invită în cabinetul virtual | Kelvora',
        loadComponent: () =>
          import('@app/practice/doctor-virtual-practice-share').then(
            (file) => file.DoctorVirtualPracticeShareComponent,
          ),
      },
      {
        path: 'doctor-virtual-practice-settings',
        title: 'Setări cabinet virtual | Kelvora',
        canDeactivate: [pendingChangesGuard],
        loadComponent: () =>
          import('@app/practice/doctor-virtual-practice-settings').then(
            (file) => file.DoctorVirtualPracticeSettingsComponent,
          ),
      },
      {
        path: 'doctor-referral',
        title: 'Invită pacienți | Kelvora',
        loadComponent: () =>
          import('@app/doctor-account/doctor-referral').then((file) => file.DoctorReferralComponent),
      },
    ],
  },
  {
    path: 'doctor-edit-profile',
    title: 'Editare profil | Kelvora',
    loadComponent: () =>
      import('@app/doctor-editor/doctor-edit-profile').then((file) => file.DoctorEditProfileComponent),
  },
  {
    path: 'help',
    title: 'Ajutor | Kelvora',
    canActivate: [authGuard],
    loadComponent: () => import('@app/help/faq').then((file) => file.FAQComponent),
  },
  {
    path: 'help/chat',
    title: 'Asistență clienți | Kelvora',
    canActivate: [authGuard],
    loadComponent: () => import('@app/help/live-chat').then((file) => file.LiveChatComponent),
  },
  {
    path: 'notifications',
    title: 'Notificări | Kelvora',
    canActivate: [authGuard],
    loadComponent: () =>
      import('@app/notifications/notifications').then((file) => file.NotificationsComponent),
  },
  {
    path: 'control-panel',
    title: 'Panou de control | Kelvora',
    canActivate: [authGuard, adminGuard],
    loadComponent: () =>
      import('@app/control-panel/control-panel').then((file) => file.ControlPanelComponent),
    children: [
      { path: '', pathMatch: 'full', redirectTo: 'tasks' },
      {
        path: 'tasks',
        loadComponent: () => import('@app/control-panel/tasks/tasks').then((file) => file.TasksComponent),
      },
      {
        path: 'questions',
        loadComponent: () =>
          import('@app/control-panel/questions/questions-panel').then((file) => file.QuestionsPanelComponent),
      },
      {
        path: 'dashboard',
        loadComponent: () =>
          import('@app/control-panel/dashboard-panel').then((file) => file.DashboardPanelComponent),
      },
      {
        path: 'users',
        loadComponent: () =>
          import('@app/control-panel/users/users-panel').then((file) => file.UsersPanelComponent),
      },
      {
        path: 'invoices',
        loadComponent: () =>
          import('@app/control-panel/invoices/invoices').then((file) => file.InvoicesComponent),
      },
      {
        path: 'news',
        loadComponent: () => import('@app/control-panel/news/news').then((file) => file.NewsComponent),
      },
      {
        path: 'dynamic-questions',
        loadComponent: () =>
          import('@app/control-panel/dynamic-questions/dynamic-questions-admin').then(
            (file) => file.DynamicQuestionsAdminComponent,
          ),
      },
      {
        path: 'video-meetings',
        loadComponent: () =>
          import('@app/control-panel/video-meetings/video-meetings-admin').then(
            (file) => file.VideoMeetingsAdminComponent,
          ),
      },
      {
        path: 'scheduled-events',
        loadComponent: () =>
          import('@app/control-panel/events/scheduled-events').then((file) => file.ScheduledEventsComponent),
      },
      {
        path: 'discount-codes',
        loadComponent: () =>
          import('@app/control-panel/codes/discount-codes-panel').then(
            (file) => file.DiscountCodesPanelComponent,
          ),
      },
      {
        path: 'support-chat/:chatId',
        loadComponent: () =>
          import('@app/control-panel/support-chat/live-chat-admin-panel').then(
            (file) => file.LiveChatAdminPanelComponent,
          ),
      },
      {
        path: 'features',
        loadComponent: () => import('@app/control-panel/features').then((file) => file.FeaturesComponent),
      },
      {
        path: 'medical-tests',
        loadComponent: () =>
          import('@app/control-panel/medical-tests/medical-tests-admin').then(
            (file) => file.MedicalTestsAdminComponent,
          ),
      },
    ],
  },
  {
    path: '',
    pathMatch: 'full',
    // Keeps the query, which tells the frame where a visitor comes from and what language they read, but no flow.
    redirectTo: ({ queryParams }) =>
      Object.assign(inject(Router).parseUrl('/doctors/overview'), { queryParams }),
  },
  {
    path: '**',
    title: 'Pagină invalidă | Kelvora',
    loadComponent: () => import('./not-found').then((file) => file.NotFoundComponent),
  },
]);
