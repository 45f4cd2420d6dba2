/*
 * Fills a platform with the whole demo: accounts, questions and the records built from them, then
 * files and passwords. The questions are made in memory first, because testimonials,
 * notifications, invoices, codes and events are derived from them. The records are inserted before
 * the first `await`; storing files and hashing passwords follow.
 */
import { hashPassword } from '../../model/rules/credentials';
import { PasswordHash, hashForStorage } from '../accounts/credentials';
import type { LocalPlatform } from '../platform';
import { storeAttachments } from './attachments';
import { demoCodes, demoEvents, demoInvoices } from './bookkeeping';
import { demoChats } from './chats';
import { timesAround } from './demo-values';
import { demoDoctors, videoMeetingDays } from './doctors';
import { medicalTests } from './medical-tests';
import { demoNews } from './news';
import { notificationsOf } from './notifications';
import { demoLogins, demoPeople } from './people';
import { demoQuestions } from './questions';
import { demoFlags, demoSettings } from './settings';
import { thankedQuestions } from './thanked-questions';

export { demoLogins };

/** Shared by all platforms of a process, because hashing passwords is slow. */
let hashes: Promise<PasswordHash[]> | undefined;

export async function addDemoData({ data, services }: LocalPlatform): Promise<void> {
  // A single reading of the clock keeps the relative dates consistent with each other.
  const times = timesAround(services.now());
  const questions = demoQuestions(times, services.rootUrl);
  const people = demoPeople(times);
  const doctors = demoDoctors(times, questions);

  for (const user of [...people, ...doctors]) {
    data.users.insert({ ...user, notifications: notificationsOf(user, questions, doctors) });
  }
  for (const { _id, doctorProfile } of doctors) {
    if (!doctorProfile?.videoMeeting) continue;
    // The schedule is stored under the id of its doctor.
    data.videoMeetingsSchedules.insert({ _id, schedule: videoMeetingDays(times) });
  }
  // The thanked questions are inserted but not added to `questions`, so no invoices, events or
  // attachments are made for them.
  [...questions, ...thankedQuestions(doctors, questions)].forEach((question) =>
    data.questions.insert(question),
  );
  demoInvoices(questions, people).forEach((invoice) => data.invoices.insert(invoice));
  demoCodes(questions, times).forEach((code) => data.codes.insert(code));
  demoEvents(questions, times).forEach((event) => data.scheduledEvents.insert(event));
  demoChats(times).forEach((chat) => data.chats.insert(chat));
  demoNews(times).forEach((item) => data.news.insert(item));
  medicalTests.forEach((test) => data.medicalTests.insert(test));
  demoFlags.forEach((flag) => data.flags.insert(flag));
  demoSettings(doctors).forEach((record) => data.settings.insert(record));

  await storeAttachments(services.files, questions);
  // Keeping the promise itself, before it resolves, lets platforms that are filled at the same
  // time share one computation.
  hashes ??= Promise.all(demoLogins.map(({ password }) => hashForStorage(hashPassword(password))));
  // Hashes are in the order of `demoLogins`, so the index joins each to its email. A login needs
  // an account among the people or doctors.
  for (const [index, hash] of (await hashes).entries()) {
    const { email } = demoLogins[index]!;
    const { _id } = people.concat(doctors).find(({ emails }) => emails![0]!.address === email)!;
    await services.credentials.setPassword(_id, hash);
  }
}
