import type { Params } from '@angular/router';
import type { Tasks } from '@model/contract/question-handling';
import type { PictureReference } from '@model/records/picture';
import type { Question } from '@model/records/question';
import type { User } from '@model/records/user';
import { doctorName } from '@model/rules/doctor-title';
import { fullName } from '@model/rules/full-name';
import { getHumanRelativeTime } from '@model/rules/relative-time';
import { activeContract } from '@model/rules/withdrawals';
import { ContractType } from '@model/tables/contracts';
import { DoctorDocumentKey, DoctorDocumentsSettings } from '@model/tables/documents';
import { doctorPanelQuery } from '../shared/doctor-panel-query';
import { documentState } from '../shared/document-state';
import { questionsPanelQuery } from '../shared/questions-panel-query';
import { presentLabels, RowLabel } from '../shared/row-label';
import { transferText } from '../users/fee-transfer';

export interface TaskRow {
  _id: string;
  title: string;
  picture?: PictureReference | null;
  labels?: RowLabel<never>[];
  section: 'questions' | 'users';
  query: Params;
  /** Only for testimonials, which can be approved on the tasks page itself. */
  testimonial?: { question: Question; text: string };
}

const ageLabel = (what: string, date: Date | undefined, now: Date): RowLabel<never> | undefined => {
  const age = getHumanRelativeTime(date, true, now);
  return age ? { icons: ['clock outline'], text: `Acum ${age}`, tooltip: `${what} acum ${age}` } : undefined;
};

export const questionTask = (question: Question, now: Date): TaskRow => {
  const { _id, title = '', createdAt, type, isFreeClarification, assignedDoctors, answers } = question;
  return {
    _id,
    title,
    labels: presentLabels([
      {
        icons: ['question'],
        text: isFreeClarification ? 'Clarificare' : type?.name,
        tooltip: 'Tip întrebare',
      },
      ageLabel('Postată', createdAt, now),
    ]),
    section: 'questions',
    query: questionsPanelQuery(_id, { assigned: !!assignedDoctors?.length, answered: !!answers?.length }),
  };
};

export const testimonialTask = (question: Question): TaskRow => ({
  _id: question._id,
  title: question.title ?? '',
  testimonial: { question, text: question.answers?.[0]?.feedback?.userFeedbackText ?? '' },
  section: 'questions',
  query: questionsPanelQuery(question._id),
});

const doctorTask = ({ _id, doctorProfile }: User, labels: RowLabel<never>[]): TaskRow => ({
  _id,
  title: doctorName(doctorProfile),
  picture: doctorProfile?.profilePicture,
  labels,
  section: 'users',
  query: { role: 'doctor', activated: doctorProfile?.verified, search: _id },
});

const missingDocument = { icon: 'red exclamation triangle', text: 'documentul nu a fost urcat' };

const yesOrNo = (isSo: unknown): string => (isSo ? 'green check' : 'red x');

export const documentsTask = (doctor: User, now: Date): TaskRow => {
  const { documents, onboarding, forceShowContract } = doctor.doctorProfile ?? {};
  const labelsFor = (isShown: (key: DoctorDocumentKey) => unknown) =>
    (Object.keys(DoctorDocumentsSettings) as DoctorDocumentKey[]).filter(isShown).map((key) => {
      const { displayName, displayNameShort } = DoctorDocumentsSettings[key];
      const document = documents?.[key];
      const { icon, text } = document?.fileId ? documentState(document, now) : missingDocument;
      return { icons: [icon], text: displayNameShort, tooltip: `${displayName} - ${text}` };
    });
  const isForVerification = (key: DoctorDocumentKey) => DoctorDocumentsSettings[key].isVerificationDoc;
  const labels = [
    ...labelsFor(isForVerification),
    {
      icons: [yesOrNo(onboarding?.status), 'envelope'],
      tooltip: onboarding?.status ? 'Doctorul a fost contactat' : 'Doctorul NU a fost contactat',
    },
    {
      icons: [yesOrNo(forceShowContract), 'file'],
      tooltip: forceShowContract
        ? 'Documente contract vizibile pentru doctor'
        : 'Documente contract NU sunt vizibie pentru doctor',
    },
    ...labelsFor((key) => !isForVerification(key) && documents?.[key]?.required),
  ];
  return { ...doctorTask(doctor, labels), title: fullName(doctor) };
};

export const transferTask = (doctor: User, now: Date): TaskRow => {
  const profile = doctor.doctorProfile!;
  const { contractType, legalEntityName } = activeContract(profile) ?? {};
  const request = profile.feeTransfers?.at(-1);
  const labels = presentLabels<never>([
    request && {
      icons: ['money bill alternate'],
      text: transferText(profile),
      tooltip: 'Doctorul a solicitat retragerea onorariilor',
      colour: 'teal',
    },
    {
      icons: ['building'],
      text: contractType === ContractType.PERSOANA_FIZICA ? contractType : legalEntityName || 'Necompletat',
      tooltip: `Forma juridică a entității contractante: ${contractType ?? ''}`,
    },
    ageLabel('Creat', request?.date, now),
  ]);
  return { ...doctorTask(doctor, labels), query: doctorPanelQuery(doctor._id, doctor) };
};

export const identityCardTask = (doctor: User): TaskRow =>
  doctorTask(doctor, [{ icons: ['yellow hourglass'], text: 'BULETIN', tooltip: 'Buletin necompletat' }]);

export interface TaskView {
  name: string;
  columns: [title: string, details: string];
  rows(tasks: Tasks, testimonials: readonly Question[], now: Date): (() => TaskRow)[];
}

export const taskViews: Record<string, TaskView> = {
  unassignedQuestions: {
    name: 'Întrebări fără doctor',
    columns: ['Titlu', 'Detalii'],
    rows: ({ taskQuestions }, _, now) => taskQuestions.map((question) => () => questionTask(question, now)),
  },
  documents: {
    name: 'Documente de verificat',
    columns: ['Nume', 'Detalii'],
    rows: ({ unverifiedDoctors }, _, now) =>
      unverifiedDoctors.map((doctor) => () => documentsTask(doctor, now)),
  },
  transfers: {
    name: 'Solicitări onorarii',
    columns: ['Doctor', 'Detalii'],
    rows: ({ taskDoctors }, _, now) => taskDoctors.map((doctor) => () => transferTask(doctor, now)),
  },
  identityCards: {
    name: 'Buletine de completat',
    columns: ['Nume', 'Detalii'],
    rows: ({ identityCards }) => identityCards.map((doctor) => () => identityCardTask(doctor)),
  },
  feedbacksToApprove: {
    name: 'Testimoniale de aprobat',
    columns: ['Titlu', 'Testimonial neaprobat (ultimele 90 zile)'],
    rows: (_, testimonials) => testimonials.map((question) => () => testimonialTask(question)),
  },
};
