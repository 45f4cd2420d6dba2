import type { Question } from '../../model/records/question';
import { ExtraOption, extraOptions } from '../../model/tables/extras';
import { COMPLEX_CHAR_COUNT_LIMIT } from '../../model/tables/limits';
import { MAX_ATTACHMENTS } from '../../model/tables/question-kinds';
import {
  date,
  filledText,
  bool,
  list,
  number,
  oneOf,
  optional,
  partOf,
  personName,
  record,
  ShapeOf,
  text,
  unused,
} from '../ddp/shapes';
import { requestedTimes, timeZone } from './proposed-times';

type Gender = NonNullable<NonNullable<Question['patientDetails']>['gender']>;
const genders: readonly Gender[] = ['male', 'female', 'other', 'mascul', 'femela', 'altul', 'nu stiu'];

const NAME = 100;
const file = record({ uuid: filledText(NAME), type: optional(text(NAME)) });
const files = list(file, MAX_ATTACHMENTS);
/** Reads only which medical test was chosen, because the form's prices can't be trusted. */
const chosenTest = partOf({
  name: partOf({ ro: filledText(NAME) }),
  interpretation: partOf({ _id: filledText(NAME) }),
});
const subtype = partOf({ _id: filledText(NAME) });

const veterinary = record({
  animalType: text(NAME),
  breed: text(NAME),
  weight: number(0.01, 500),
  sterilised: oneOf(['yes', 'no', 'doesnt apply']),
});

const asker = {
  nickname: optional(personName(NAME)),
  age: optional(number(0, 200)),
  gender: optional(oneOf(genders)),
  city: optional(text(NAME)),
  emotionalState: optional(number()),
  title: filledText(),
  isVirtualPractice: bool,
  promoCode: optional(text(NAME)),
  userCredits: optional(number()),
  anonymous: unused,
  benefitDiscount: unused,
  virtualPracticeDiscount: unused,
  isFollowUp: unused,
};

export type CheckedAsker = { [Name in keyof typeof asker]: ShapeOf<(typeof asker)[Name]> };

const option = (value: unknown): boolean => value !== undefined && bool(value);
const options = Object.fromEntries(extraOptions.map((name) => [name, option])) as Record<
  ExtraOption,
  typeof option
>;

export const questionForm = record({
  ...asker,
  ...options,
  // For a second opinion, this field contains the original video or null.
  attachVideo: (value) => (typeof value === 'object' ? !!optional(file)(value) : option(value)),
  description: text(COMPLEX_CHAR_COUNT_LIMIT),
  veterinary: optional(veterinary),
  files,
  video: optional(file),
  medicalTests: list(
    record({
      medicalTestType: optional(chosenTest),
      medicalTestSubtype: optional(subtype),
      files: optional(files),
      attachmentSize: unused,
    }),
  ),
  medicalImagistics: list(
    record({
      medicalImagisticType: optional(chosenTest),
      medicalImagisticSubtype: optional(list(subtype)),
      uploadMode: oneOf(['upload', 'link']),
      archive: list(record({ uuid: filledText(NAME), type: optional(text(NAME)), name: text(255) }), 1),
      uploadLink: optional(text()),
      uploadLinkInfo: optional(text(250)),
      files,
      attachmentFileSize: unused,
      attachmentArchiveSize: unused,
    }),
  ),
  preference: optional(text(NAME)),
  isFreeClarification: bool,
  isVideoMeeting: optional(bool),
  videoMeetingDetails: optional(
    record({ date, interval: optional(record({ startingTime: date, endingTime: date })) }),
  ),
  phoneNumber: optional(text(NAME)),
  duplicateQuestionId: optional(text(NAME)),
  attachmentSize: unused,
  videoSize: unused,
  videoName: unused,
});
export type CheckedForm = ShapeOf<typeof questionForm>;

export const consultationForm = record({
  ...asker,
  voiceOrVideo: oneOf(['voice', 'video']),
  phone: optional(text(NAME)),
  consultationDates: requestedTimes,
  timezone: timeZone,
});
