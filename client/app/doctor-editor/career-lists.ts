/*
 * Describes the repeated career sections of a doctor's profile as data: headings, fields, length
 * limits, validators and messages. Small helpers build the year and text fields, and the editor
 * draws its inputs from the result. Validators are derived from a field's description, so a limit
 * or rule is stated once and serves both the input and the form.
 */
import { ValidatorFn, Validators } from '@angular/forms';
import { currentTime } from '@app/data/clock';
import { wholeNumber } from '@app/kit/form/form-rules';
import type { DoctorProfile } from '@model/records/doctor-profile';

/**
 * One input of an entry. The name serves as the form control name, so it must be unique within its
 * entry.
 */
export interface CareerField {
  name: string;
  label: string;
  placeholder: string;
  /** The maximum number of characters. */
  most?: number;
  rule?: ValidatorFn;
  /** The message for a value that breaks `rule`. */
  error?: string;
}

export interface EntryList {
  heading: string;
  add: string;
  /** True if at least one entry must remain. */
  keepsOne?: boolean;
  fields: readonly CareerField[];
  /** Stored fields that the form doesn't show. */
  unseen?: readonly string[];
}

/**
 * A section tied to a property of the doctor profile. Pick accepts only existing keys, so renaming
 * one of them in the profile makes this type fail to compile.
 */
export interface CareerList extends EntryList {
  name: keyof Pick<
    DoctorProfile,
    | 'currentWorkPlace'
    | 'education'
    | 'workExperience'
    | 'conferences'
    | 'certifications'
    | 'papers'
    | 'memberships'
  >;
}

/**
 * The validator is created anew at each check so that the limit follows the clock. Built once when
 * the module loads, it would keep the old year in a tab left open past New Year.
 */
const aYear: ValidatorFn = (control) => wholeNumber(currentTime().getFullYear())(control);
/**
 * Accepts the word for "present" in three spellings, and checks everything else as a year. The
 * pattern is anchored, so "Prezent 2020" doesn't pass as the word.
 */
const anEnd: ValidatorFn = (control) =>
  /^(Prezent|prezent|PREZENT)$/.test(control.value) ? null : aYear(control);

/**
 * Has no length limit, so the year rule is the only validator such a field gets. The message
 * belongs to that rule, and whoever replaces one must replace the other.
 */
const year = (name: string, label: string, example: string): CareerField => ({
  name,
  label,
  placeholder: `Exemplu: ${example}`,
  rule: aYear,
  error: 'Scrie un an care a început deja',
});
const text = (name: string, label: string, placeholder: string, most: number): CareerField => ({
  name,
  label,
  placeholder,
  most,
});

/**
 * In the end date of work experience, the rule and message follow the spread because later
 * properties win; placed before it, they would be overwritten by the plain year rule. Sections
 * without keepsOne can be emptied completely.
 */
export const careerLists: readonly CareerList[] = [
  {
    name: 'currentWorkPlace',
    heading: 'Locuri de muncă curente',
    add: 'Adaugă loc de muncă',
    keepsOne: true,
    fields: [
      text('workplace', 'Locul de muncă', 'Exemplu: Spitalul Universitar de Urgență', 150),
      text('address', 'Adresa locului de muncă', 'Exemplu: Str. Zorilor nr. 9, București', 150),
      text('website', 'Website-ul locului de muncă', 'Exemplu: https://example.org', 150),
    ],
    unseen: ['googleMaps', 'phone'],
  },
  {
    name: 'education',
    heading: 'Educație',
    add: 'Adaugă studii',
    keepsOne: true,
    fields: [
      text(
        'university',
        'Universitate',
        'Exemplu: Universitatea de Medicină si Farmacie, București, România',
        150,
      ),
      text('degree', 'Diplomă', 'Exemplu: Licență', 100),
      year('startDate', 'Anul înscrierii', '1984'),
      year('endDate', 'Anul absolvirii', '1990'),
    ],
  },
  {
    name: 'workExperience',
    heading: 'Experiență profesională',
    add: 'Adaugă experiență de muncă',
    keepsOne: true,
    fields: [
      text(
        'workplace',
        'Locul de muncă',
        'Exemplu: Spitalul Universitar de Urgență, București, România',
        150,
      ),
      text('position', 'Poziția/Funcția', 'Exemplu: Medic Specialist Oftalmolog', 75),
      year('startDate', 'Anul angăjarii', '1990'),
      {
        ...year('endDate', 'Anul plecării', 'Prezent'),
        rule: anEnd,
        error: 'Scrie un an care a început deja, sau „Prezent”',
      },
    ],
  },
  {
    name: 'conferences',
    heading: 'Conferințe',
    add: 'Adaugă conferință',
    fields: [
      text('name', 'Numele conferinței', 'Exemplu: Conferința Națională de Patologie Infecțioasă', 100),
      text('organizer', 'Organizator', 'Exemplu: Universitatea de Medicină și Farmacie', 150),
      text('location', 'Locație', 'Exemplu: București', 50),
    ],
  },
  {
    name: 'certifications',
    heading: 'Certificări',
    add: 'Adaugă certificare',
    fields: [
      text('title', 'Numele certificării', 'Exemplu: Atestat pentru Terapia PRP', 100),
      text(
        'issuer',
        'Numele instituției care a eliberat certificarea',
        'Exemplu: Colegiul Medicilor București',
        150,
      ),
    ],
  },
  {
    name: 'papers',
    heading: 'Articole științifice',
    add: 'Adaugă articol științific',
    fields: [
      text('title', 'Titlu', 'Titlul articolului științific scris de tine', 150),
      text('authors', 'Autori', 'Exemplu: Popescu I., Ionescu A.', 150),
    ],
  },
  {
    name: 'memberships',
    heading: 'Calitate de membru',
    add: 'Adaugă calitate de membru',
    fields: [text('institution', 'Numele instituției', 'Exemplu: Colegiul Medicilor București', 150)],
  },
];

/**
 * Leaves out whatever a field doesn't define. A text field with a limit of 150 gets just the
 * length validator, and a year field just its rule. The input's maxlength attribute restricts
 * typing, while the validator also covers values set from code.
 */
export const rulesOf = ({ most, rule }: CareerField): ValidatorFn[] => [
  ...(most ? [Validators.maxLength(most)] : []),
  ...(rule ? [rule] : []),
];
