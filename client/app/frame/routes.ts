/*
 * Defines the route table of the client and makes lazily loaded screens wait for the translations.
 * `withTexts` walks the table once, when the module is evaluated, and returns a copy whose loaders
 * also request the texts; the start page keeps its plain loader. The router then tries the routes
 * from top to bottom, runs the guards of the match and calls its loader. Three routes fill named
 * outlets beside the primary screen, `profile` and `control-panel` hold child screens, and the
 * empty path redirects to `/doctors/overview`. The `**` route accepts anything, so it has to stay
 * last.
 */
import { inject, Type } from '@angular/core';
import { DefaultExport, Route, Router, Routes } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { EmptyComponent } from './empty';
import { adminGuard } from './guards/admin.guard';
import { authGuard } from './guards/auth.guard';
import { deactivatedDoctorGuard } from './guards/deactivated-doctor.guard';
import { latestQuestionGuard } from './guards/latest-question.guard';
import { pendingChangesGuard } from './guards/pending-changes.guard';
import { tokenLoginGuard } from './guards/token-login.guard';

/**
 * Compared as text with a route's own `path`, so it has to be spelled exactly like that route
 * below. Otherwise the start page would wait for the texts too.
 */
const START_PAGE = 'doctors/:doctorId';

/**
 * Works recursively. A route with neither children nor a loader, such as a redirect, comes back as
 * a plain copy.
 */
const withTexts = (routes: Routes): Routes =>
  routes.map((route) => {
    const { path, children, loadComponent } = route;
    const changes: Partial<Route> = {};
    // Child screens are wrapped separately from their parent, so the first visit to
    // `profile/wallet` passes through two wrapped loaders.
    if (children) changes.children = withTexts(children);
    // `doctors/:doctorId` fails this test and keeps its own loader.
    // `doctors/:doctorId/:doctorName` is a different string and gets the wrapper, although both
    // load the same module.
    if (loadComponent && path !== START_PAGE) {
      // The router keeps a component once it is loaded, so a route waits here on its first
      // opening. After a failure nothing is kept, and the next navigation runs the loader again.
      changes.loadComponent = async () => {
        // `inject` needs the injection context, which is gone after the first `await`, so this
        // line has to come first. It also lets texts and code load at the same time: 300 ms and
        // 400 ms take about 400 ms together, not 700.
        const texts = inject(TranslateService).loadAll();
        const screen = await loadComponent();
        // If the texts fail, the loader rejects and so does the navigation, even though the
        // screen's code has arrived.
        await texts;
        return screen as Type<unknown> | DefaultExport<Type<unknown>>;
      };
    }
    // `changes` comes last so that the wrapped loader and children replace the originals. The
    // route passed in isn't modified.
    return { ...route, ...changes };
  });

/**
 * The spread arrays give several paths one definition. Redirects copy parameters by name:
 * `questions-and-answers/12/tuse` becomes `conversations/12`, because the target has no `:title`.
 */
export const ROUTES: Routes = withTexts([
  {
    path: ':state',
    outlet: 'needToLogin',
    // The component is a named export here, so it is picked by hand. Loaders without `then` rely
    // on a default export, which the router unwraps.
    loadComponent: () => import('@app/accounts/need-to-login').then((file) => file.NeedToLoginComponent),
  },
  {
    path: ':state',
    outlet: 'modal',
    canDeactivate: [pendingChangesGuard],
    // A URL such as `/conversations(modal:new)` opens this beside the conversations, with `state`
    // set to `new`. Closing the outlet asks the guard first.
    loadComponent: () => import('@app/question-wizard/ask-question'),
  },
  {
    path: ':state',
    outlet: 'videoConsultation',
    loadComponent: () => import('@app/consultations/video-consultation'),
  },
  {
    path: 'conversations',
    canActivate: [authGuard],
    loadComponent: () => import('@app/conversations/conversations-list'),
  },
  {
    path: 'conversations/:questionId',
    canActivate: [latestQuestionGuard, authGuard],
    // When several guards don't return true, the router follows the one that stands first in the
    // list, so the result of `latestQuestionGuard` takes precedence over that of `authGuard`.
    loadComponent: () => import('@app/conversation/conversation'),
  },
  {
    path: 'video-meeting/:roomName',
    title: 'Consultație video | Kelvora',
    canDeactivate: [pendingChangesGuard],
    loadComponent: () => import('@app/video-meetings/video-meeting-call'),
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
    // The redirect from the empty path lands here with `doctorId` set to `overview`. This loader
    // doesn't wait for `loadAll`, so the screen can appear before the texts are there.
    loadComponent: () => import('@app/directory/doctors'),
  },
  { path: 'doctors/:doctorId/:doctorName', loadComponent: () => import('@app/directory/doctors') },
  ...['login', 'login/:selectedDoctor', 'login/:selectedDoctor/:virtualPracticeUsername'].map((path) => ({
    path,
    // The three paths become three route objects. `startScreensAtHeading` compares these objects,
    // so going from `login` to `login/5` counts as a new screen.
    loadComponent: () => import('@app/accounts/signup-page'),
  })),
  ...['signup', 'signup/:selectedDoctor', 'signup/:selectedDoctor/:virtualPracticeUsername'].map((path) => ({
    path,
    loadComponent: () => import('@app/accounts/signup-finish'),
  })),
  { path: 'doctor-signup', loadComponent: () => import('@app/accounts/doctor-signup') },
  {
    path: 'verify-mail/:token',
    title: 'Verificare email | Kelvora',
    // There is no `authGuard`, so a visitor who isn't signed in can open the link with the token.
    loadComponent: () => import('@app/accounts/email-verification'),
  },
  {
    path: 'reset-password/:token',
    title: 'Resetare parolă | Kelvora',
    loadComponent: () => import('@app/accounts/password-reset'),
  },
  { path: 'doctor', loadComponent: () => import('./doctor') },
  {
    path: 'dr/:virtualPracticeUsername',
    loadComponent: () => import('@app/doctor-profile/virtual-practice'),
  },
  {
    path: 'profile',
    canActivate: [authGuard],
    // The guard runs when `profile` is entered; by default the router doesn't run it again on
    // moves between the children. The `overview` children use `EmptyComponent` because a route
    // needs a component, children or a redirect to be valid, while the profile screen itself stays
    // visible around them.
    loadComponent: () => import('@app/profile/user-profile'),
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
        loadComponent: () => import('@app/profile/password-change'),
      },
      {
        path: 'video-meetings-schedule',
        title: 'Consultații video | Kelvora',
        canDeactivate: [pendingChangesGuard],
        loadComponent: () => import('@app/video-meetings/schedule/doctor-video-meetings-schedule'),
      },
      {
        path: 'marketing-communication',
        title: 'Preferințe notificări | Kelvora',
        loadComponent: () => import('@app/profile/marketing-communication'),
      },
      {
        path: 'edit-doctor',
        title: 'Editare profil | Kelvora',
        canDeactivate: [pendingChangesGuard],
        loadComponent: () => import('@app/doctor-editor/doctor-edit-profile'),
      },
      {
        path: 'edit-medical-tests',
        title: 'Interpretare analize | Kelvora',
        loadComponent: () => import('@app/doctor-editor/doctor-edit-medical-tests'),
      },
      {
        path: 'doctor-intro',
        title: 'Info | Kelvora',
        loadComponent: () => import('@app/doctor-account/doctor-intro'),
      },
      {
        path: 'news',
        title: 'Noutăți | Kelvora',
        loadComponent: () => import('@app/doctor-account/doctors-news'),
      },
      {
        path: 'documents',
        title: 'Documente | Kelvora',
        loadComponent: () => import('@app/doctor-account/doctor-onboarding'),
      },
      {
        path: 'doctor-fees',
        title: 'Onorarii | Kelvora',
        loadComponent: () => import('@app/doctor-account/doctor-fees'),
      },
      {
        path: 'edit-patient',
        title: 'Editare profil | Kelvora',
        loadComponent: () => import('@app/patient-account/patient-edit-profile'),
      },
      {
        path: 'edit-admin',
        title: 'Editare profil | Kelvora',
        loadComponent: () => import('@app/control-panel/admin-edit-profile'),
      },
      {
        path: 'wallet',
        title: 'Portofel | Kelvora',
        loadComponent: () => import('@app/patient-account/wallet'),
      },
      {
        path: 'ambassador-referral',
        title: 'Invită oameni | Kelvora',
        loadComponent: () => import('@app/patient-account/ambassador-referral'),
      },
      {
        path: 'doctor-feedbacks',
        title: 'Testimoniale | Kelvora',
        loadComponent: () => import('@app/doctor-editor/doctor-feedbacks'),
      },
      {
        path: 'doctor-virtual-practice-share',
        title: 'Invită în cabinetul virtual | Kelvora',
        loadComponent: () => import('@app/practice/doctor-virtual-practice-share'),
      },
      {
        path: 'doctor-virtual-practice-settings',
        title: 'Setări cabinet virtual | Kelvora',
        canDeactivate: [pendingChangesGuard],
        loadComponent: () => import('@app/practice/doctor-virtual-practice-settings'),
      },
      {
        path: 'doctor-referral',
        title: 'Invită pacienți | Kelvora',
        loadComponent: () => import('@app/doctor-account/doctor-referral'),
      },
    ],
  },
  {
    path: 'doctor-edit-profile',
    title: 'Editare profil | Kelvora',
    // Loads the same component as `profile/edit-doctor`, but without the profile screen around it.
    loadComponent: () => import('@app/doctor-editor/doctor-edit-profile'),
  },
  {
    path: 'help',
    title: 'Ajutor | Kelvora',
    canActivate: [authGuard],
    loadComponent: () => import('@app/help/faq'),
  },
  {
    path: 'help/chat',
    title: 'Asistență clienți | Kelvora',
    canActivate: [authGuard],
    // The `help` route above doesn't catch this URL: it has no children for the remaining segment
    // `chat`, so the router goes on to this route.
    loadComponent: () => import('@app/help/live-chat'),
  },
  {
    path: 'notifications',
    title: 'Notificări | Kelvora',
    canActivate: [authGuard],
    loadComponent: () => import('@app/notifications/notifications'),
  },
  {
    path: 'control-panel',
    title: 'Panou de control | Kelvora',
    canActivate: [authGuard, adminGuard],
    // Both guards have to pass before a child is activated, so the children need no guards of
    // their own.
    loadComponent: () => import('@app/control-panel/control-panel'),
    children: [
      { path: '', pathMatch: 'full', redirectTo: 'tasks' },
      { path: 'tasks', loadComponent: () => import('@app/control-panel/tasks/tasks') },
      { path: 'questions', loadComponent: () => import('@app/control-panel/questions/questions-panel') },
      { path: 'dashboard', loadComponent: () => import('@app/control-panel/dashboard-panel') },
      { path: 'users', loadComponent: () => import('@app/control-panel/users/users-panel') },
      { path: 'invoices', loadComponent: () => import('@app/control-panel/invoices/invoices') },
      { path: 'news', loadComponent: () => import('@app/control-panel/news/news') },
      {
        path: 'dynamic-questions',
        loadComponent: () => import('@app/control-panel/dynamic-questions/dynamic-questions-admin'),
      },
      {
        path: 'video-meetings',
        loadComponent: () => import('@app/control-panel/video-meetings/video-meetings-admin'),
      },
      { path: 'scheduled-events', loadComponent: () => import('@app/control-panel/events/scheduled-events') },
      {
        path: 'discount-codes',
        loadComponent: () => import('@app/control-panel/codes/discount-codes-panel'),
      },
      {
        path: 'support-chat/:chatId',
        // Going from chat 3 to chat 4 stays on the same route object, so by default the router
        // reuses the component and only changes `chatId`.
        loadComponent: () => import('@app/control-panel/support-chat/live-chat-admin-panel'),
      },
      { path: 'features', loadComponent: () => import('@app/control-panel/features') },
      {
        path: 'medical-tests',
        loadComponent: () => import('@app/control-panel/medical-tests/medical-tests-admin'),
      },
    ],
  },
  {
    path: '',
    pathMatch: 'full',
    // Keep the query parameters, such as `lang` and `source`.
    redirectTo: ({ queryParams }) =>
      Object.assign(inject(Router).parseUrl('/doctors/overview'), { queryParams }),
  },
  { path: '**', title: 'Pagină invalidă | Kelvora', loadComponent: () => import('./not-found') },
]);
