/**
 * Limits what analytics services receive to the fields of an allowlist. `allowedFields` serves
 * twice: its keys and nesting give the compile-time type `AnalyticsFields`, and `namedPart` walks
 * it at run time to drop the rest. `onlyAnalyticsFields` applies this to event properties and
 * `analyticsAction` to objects inserted into event texts, while `analyticsPage` reduces the page
 * address by rules of its own. In `Names`, `true` admits a single value, and a nested object
 * admits the fields that it names in turn.
 */
interface Names {
  readonly [field: string]: true | Names;
}
/** Fields that analytics services may receive. Never add users' texts, files, documents or credentials. */
const allowedFields = {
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
  verified: true,
  status: true,
  isAmbassador: true,
  activity: { helped: true, thumbsUps: true, thumbsDowns: true, endorsements: true, thanks: true },
  badges: {
    greatFeedback: { thumbsRatio: true, enabled: true },
    fastResponses: { meanResponseTime: true },
    manyPatients: { noPatients: true },
  },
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
  orderId: true,
  priceTotal: true,
  currency: true,
  isTokenPayment: true,
  image: true,
  size: true,
  limit: true,
  supported: true,
  consultationDates: { date: true, hour: true, minute: true },
  selectedDate: { date: true, hour: true, minute: true },
  newTimeSlotDate: true,
  newTimeSlotInterval: { startingTime: true, endingTime: true },
} as const satisfies Names;

type Single = string | number | boolean | Date | null | undefined;
type AllowedField = keyof typeof allowedFields;
/** The properties of an analytics event. Fields that are missing in `allowedFields` are removed before sending. */
export type AnalyticsFields = {
  /**
   * Only the top level is typed closely. For a nested entry such as `question`, any object
   * compiles, and its unlisted fields are removed at run time.
   */
  [Name in AllowedField]?: (typeof allowedFields)[Name] extends true ? Single : object | null;
};

/**
 * Follows the value and the names down together: `{ _id: 'q1', title: 'x' }` under `question`
 * becomes `{ _id: 'q1' }`. If the shapes differ, for example an object where a single value is
 * allowed, the result is undefined. Each item of an array is checked against the same names.
 */
function namedPart(value: unknown, names: true | Names): unknown {
  if (Array.isArray(value)) return value.map((item) => namedPart(item, names));
  // A date counts as a single value. As a record it would end up empty, since it has no enumerable
  // fields.
  const isRecord = typeof value === 'object' && value !== null && !(value instanceof Date);
  if (names === true) return isRecord ? undefined : value;
  if (!isRecord) return undefined;
  // `hasOwn` keeps inherited names such as `constructor` from passing as allowed.
  const fields = Object.entries(value).filter(([field]) => Object.hasOwn(names, field));
  return Object.fromEntries(fields.map(([field, content]) => [field, namedPart(content, names[field]!)]));
}

export const onlyAnalyticsFields = (fields: object): AnalyticsFields =>
  namedPart(fields, allowedFields) as AnalyticsFields;

declare const written: unique symbol;
/** The text of an analytics event. Create it with `analyticsAction`, which removes private fields. */
export type AnalyticsAction = string & { readonly [written]: true };

/**
 * The type of `values` refuses plain strings, so a text has to come in an object, under an allowed
 * name: `{ questionId: 'q1', title: 'x' }` inserts "q1". Several values are joined with commas.
 */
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

/**
 * Anchored at both ends, so `utm_term` matches but `resource` doesn't.
 */
const ORIGIN = /^(source|utm_\w+|gclid|fbclid)$/;

/** Returns the page's details for analytics, without private parts such as search terms and login tokens. */
export function analyticsPage(address = location.pathname + location.search) {
  const { pathname, searchParams } = new URL(address, location.origin);
  const path = pathname.replace(/^(\/(?:reset-password|verify-mail))\/.*/, '$1');
  const query = String(new URLSearchParams([...searchParams].filter(([key]) => ORIGIN.test(key))));
  const search = query && `?${query}`;
  // `url` is put together from the reduced parts, so a fragment is dropped too.
  return { title: 'Kelvora', search, referrer: '', path, url: location.origin + path + search };
}
