interface Names {
  readonly [field: string]: true | Names;
}
/**
 * What outside analytics may be told, by whichever way: a field that isn't here never leaves. People's words, files and
 * papers have no place in it, nor has what others can sign in with.
 */
const toldFields = {
  // Who, and with whom
  email: true,
  role: true,
  firstName: true,
  lastName: true,
  userId: true,
  doctorId: true,
  doctorDisplayName: true,
  doctorSpecialty: true,
  doctorCategory: true,
  category: true,
  titleCategory: true,
  specialty: true,
  virtualPracticeUsername: true,
  // How an account stands
  verified: true,
  status: true,
  isAmbassador: true,
  activity: { helped: true, thumbsUps: true, thumbsDowns: true, endorsements: true, thanks: true },
  badges: {
    greatFeedback: { thumbsRatio: true, enabled: true },
    fastResponses: { meanResponseTime: true },
    manyPatients: { noPatients: true },
  },
  // What was opened, chosen or switched
  page: true,
  itemName: true,
  type: true,
  subtype: true,
  interpretationType: true,
  option: true,
  channel: true,
  isToggled: true,
  value: true,
  experimentId: true,
  variationId: true,
  content: { type: true, categoryName: true, doctor: { _id: true } },
  // A question
  questionId: true,
  duplicateQuestionId: true,
  question: {
    _id: true,
    baseId: true,
    index: true,
    chosenDoctor: true,
    createdAt: true,
    firstQuestion: true,
    isFreeClarification: true,
    isVideoMeeting: true,
    type: { name: true, price: true, extendedChars: true, priority: true, isForVirtualPractice: true },
  },
  isFollowUp: true,
  isFreeClarification: true,
  isVideoMeeting: true,
  freeAnswer: true,
  freeQuestion: true,
  priority: true,
  extendedChars: true,
  attachImage: true,
  attachVideo: true,
  numberOfFiles: true,
  medicalTestsInterpretation: true,
  medicalImagisticsInterpretation: true,
  thumbsUpTrueDownFalse: true,
  // Its payment
  orderId: true,
  priceTotal: true,
  currency: true,
  isTokenPayment: true,
  // Files, by kind and number
  image: true,
  size: true,
  limit: true,
  supported: true,
  // Times of a meeting
  consultationDates: { date: true, hour: true, minute: true },
  selectedDate: { date: true, hour: true, minute: true },
  newTimeSlotDate: true,
  newTimeSlotInterval: { startingTime: true, endingTime: true },
} as const satisfies Names;

type Single = string | number | boolean | Date | null | undefined;
type ToldField = keyof typeof toldFields;
/** Others don't compile, or are left out where a record brings them. */
export type AnalyticsFields = {
  [Name in ToldField]?: (typeof toldFields)[Name] extends true ? Single : object | null;
};

function namedPart(value: unknown, names: true | Names): unknown {
  if (Array.isArray(value)) return value.map((item) => namedPart(item, names));
  const isRecord = typeof value === 'object' && value !== null && !(value instanceof Date);
  if (names === true) return isRecord ? undefined : value;
  if (!isRecord) return undefined;
  const fields = Object.entries(value).filter(([field]) => Object.hasOwn(names, field));
  return Object.fromEntries(fields.map(([field, content]) => [field, namedPart(content, names[field]!)]));
}

export const onlyAnalyticsFields = (fields: object): AnalyticsFields =>
  namedPart(fields, toldFields) as AnalyticsFields;

declare const written: unique symbol;
/** What web analytics is told of an event: written in the code, but for numbers and for what has a name above. */
export type AnalyticsAction = string & { readonly [written]: true };

export const analyticsAction = (
  texts: TemplateStringsArray,
  ...values: (number | boolean | AnalyticsFields)[]
): AnalyticsAction =>
  String.raw(
    { raw: texts },
    ...values.map((value) =>
      typeof value === 'object' ? Object.values(onlyAnalyticsFields(value)).join() : value,
    ),
  ) as AnalyticsAction;

/** Where the visitor comes from, as the address tells it. */
const ORIGIN = /^(source|utm_\w+|gclid|fbclid)$/;

/**
 * The open page as outside scripts may know it. By themselves they read its title, which may be a question's, and its
 * address with what was searched for, or with the token of a mailed link.
 */
export function analyticsPage(address = location.pathname + location.search) {
  const { pathname, searchParams } = new URL(address, location.origin);
  const path = pathname.replace(/^(\/(?:reset-password|verify-mail))\/.*/, '$1');
  const query = String(new URLSearchParams([...searchParams].filter(([key]) => ORIGIN.test(key))));
  const search = query && `?${query}`;
  return { title: 'Kelvora', search, referrer: '', path, url: location.origin + path + search };
}
