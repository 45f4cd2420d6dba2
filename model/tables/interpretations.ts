/*
 * Describes the two kinds of interpretation, with explanations for doctors and patients, an icon
 * and an upload mode, and sets limits for names and prices. The entries have no id, so code can
 * tell them apart only by their content or position.
 */
import type { BilingualText } from '../records/medical-test';

export const MAX_TEST_NAME_LENGTH = 50;
/** Amounts in lei. */
export const MIN_INTERPRETATION_PRICE = 5;
export const MAX_INTERPRETATION_PRICE = 1000;

/**
 * `simple` is 0 and therefore falsy, so compare with the constant instead of testing for truth.
 */
export const UPLOAD_MODES = {
  simple: 0,
  link: 1,
} as const;
export type UploadMode = (typeof UPLOAD_MODES)[keyof typeof UPLOAD_MODES];

export interface SupportedInterpretationType {
  name: BilingualText;
  /**
   * Each string is a separate passage: the table has two or three for doctors and one for
   * patients.
   */
  doctorExplanation: string[];
  patientExplanation: string[];
  /**
   * Medical reports use `simple`; imaging uses `link`.
   */
  uploadMode: UploadMode;
  icon: string;
}

export const SupportedInterpretationTypes: SupportedInterpretationType[] = [
  {
    name: { ro: 'Raport medical', en: 'Medical report' },
    doctorExplanation: [
      'Presupune explicarea pe înțelesul utilizatorului a observațiilor scrise de către doctorul care a efectuat investigația medicală.',
      'De exemplu: valori ale analizelor de laborator, interpretări scrise ale medicului etc. ',
    ],
    patientExplanation: ['Ex: analize de laborator, grafice (EKG), interpretări scrise etc.'],
    uploadMode: UPLOAD_MODES.simple,
    icon: 'file alternate outline icon',
  },
  {
    name: { ro: 'Imagistică', en: 'Medical imaging' },
    doctorExplanation: [
      'Poate include și raportul medical asociat imagisticii.',
      'Presupune analiza imaginilor investigației medicale, cu scopul de a oferi utilizatorului o a doua opinie.',
      'De exemplu: fișiere speciale (RMN, CT), imagini (radiografie), video (endoscopie), grafice (EKG) etc.',
    ],
    patientExplanation: ['Ex: RMN/CT (fișiere speciale DICOM), radiografii, endoscopii etc.'],
    uploadMode: UPLOAD_MODES.link,
    icon: 'image outline icon',
  },
];
