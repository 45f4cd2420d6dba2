/*
 * Builds the demo's doctor accounts and the days on which they offer video meetings. Profiles are
 * numbered within their specialty in list order, and ids are made from specialty and number, so
 * other code can name a doctor by these two. Testimonials come from the demo questions where a
 * doctor has some there, and are otherwise drawn from a fixed set of texts. The random choices
 * share one `Dice`, so an added or removed throw changes those after it.
 */
import type { DoctorTestimonial } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import type { VideoMeetingScheduleDay } from '../../model/records/video-meeting';
import { DAY, HOUR } from '../../model/tables/durations';
import { testimonialOf } from '../questions/feedback';
import { cardiologist, demoId, Dice, doctorId, Times } from './demo-values';
import { furtherDoctors } from './further-doctors';
import { leadingDoctors } from './leading-doctors';

const thanks = [
  'Mulțumesc mult! Răspuns rapid și foarte clar.',
  'M-a liniștit imediat. Am mers la control și totul a fost exact cum mi-a spus.',
  'Explicații pe înțelesul meu, fără termeni complicați. Recomand!',
  'Am primit răspuns în mai puțin de două ore, duminică seara. Nu mă așteptam.',
  'Foarte atent la detalii. A citit toate analizele, nu doar pe cele ieșite din limite.',
  'Scurt și la obiect.',
  'După trei ani în care am primit păreri diferite de la fiecare medic, cineva a avut răbdarea să ia toate rezultatele la rând. Mi-a explicat ce înseamnă fiecare, care dintre investigații nu îmi erau de folos și la ce să fiu atentă în următoarele luni. Am printat răspunsul și l-am dus medicului meu de familie, care a fost întru totul de acord. Nu am cuvinte să mulțumesc pentru cât de calm și de omenește mi s-a răspuns.',
  'Mi-a spus sincer că am nevoie de un consult și la cine să merg. Apreciez onestitatea.',
  'Mulțumim din suflet, fetița este mult mai bine!',
  'Răspunsul a fost bun, dar aș fi vrut mai multe detalii despre tratament.',
  'Locuiesc în străinătate și îmi este greu să explic ce simt într-o altă limbă. Aici am putut scrie în română, cu toate amănuntele, iar răspunsul a venit a doua zi dimineață: clar, complet și cu pași pe care i-am putut urma chiar de unde sunt. Am revenit cu o întrebare suplimentară și am fost tratat cu aceeași grijă.',
  'Super! Am evitat un drum de o sută de kilometri.',
  'Empatie și profesionalism. Vă mulțumesc!',
  'Totul clar, acum știu ce am de făcut.',
];
/**
 * The two commas in a row give an empty nickname, so a testimonial can also come without a name.
 */
const nicknames = 'Mara,Gigi,o mamă,Costel,A.M.,Luminița,,Doru,nicu@example.org,Tina'.split(',');

/**
 * A testimonial refers to its answer by position, so the index must be the one in the question's
 * full list of answers. Answers without a testimonial are dropped.
 */
const testimonialsIn = (questions: Question[], doctor: string): DoctorTestimonial[] =>
  questions.flatMap((question) =>
    (question.answers ?? []).flatMap(({ doctorId: author }, answerIndex) =>
      author === doctor ? (testimonialOf(question, answerIndex) ?? []) : [],
    ),
  );

function olderTestimonials(
  doctor: string,
  count: number,
  dice: Dice,
  { daysAgo }: Times,
): DoctorTestimonial[] {
  // `some` keeps the order of `thanks` and repeats no text. Index 0 is 4 days old; index 2 with a
  // throw of 10 is 4 + 2 * 10 = 24 days old. In a full set of 14, indexes 3, 8 and 13 are not
  // visible to all.
  return dice.some(thanks, count).map((userFeedbackText, index) => ({
    questionId: demoId(`${doctor} ${index}`),
    answerIndex: 0,
    createdAt: daysAgo(4 + index * dice.between(6, 20)),
    nickname: dice.pick(nicknames),
    userFeedbackText,
    visibleToAll: index % 5 !== 3,
  }));
}

const hidden = doctorId('Medicină de familie', 3);
const unverified = doctorId('Neurologie', 2);

export function demoDoctors(times: Times, questions: Question[]): User[] {
  const dice = new Dice(7);
  const perSpecialty = new Map<string, number>();

  return [...leadingDoctors(times), ...furtherDoctors()].map((profile, index): User => {
    // Counting starts at 1, the default of `doctorId`, so the first `Cardiologie` profile becomes
    // `cardiologist`. Reordering profiles of one specialty gives them other ids, and moves the
    // `hidden` and `unverified` marks with the numbers.
    const nth = (perSpecialty.get(profile.category!) ?? 0) + 1;
    perSpecialty.set(profile.category!, nth);
    const _id = doctorId(profile.category!, nth);
    // The first doctor can show all the texts. For the others `helped` is the upper limit: a throw
    // of 6 with 2 helped gives 2.
    const older = index === 0 ? thanks.length : Math.min(dice.between(0, 7), profile.activity!.helped!);
    const feedbacks = testimonialsIn(questions, _id);
    // A profile can replace the fields before its spread, such as `prefix` or `feedbacks`, but not
    // `verified` and `hidden`, which come after it.
    return {
      _id,
      roles: ['doctor'],
      emails: [
        { address: _id === cardiologist ? 'ana.padureanu@example.org' : `doctor${index + 1}@example.org` },
      ],
      services: { password: true },
      createdAt: times.daysAgo(400 + index),
      lastActiveAt: times.hoursAgo(dice.between(1, 90)),
      marketingCommunicationOptions: ['dynamic', 'account', 'account-sms'],
      doctorProfile: {
        prefix: 'Dr.',
        phone: `0700 000 ${100 + index}`,
        feeTransfers: [],
        feedbacks: feedbacks.length ? feedbacks : olderTestimonials(_id, older, dice, times),
        ...profile,
        verified: _id !== unverified,
        hidden: _id === hidden,
      },
    };
  });
}

export function videoMeetingDays({ now }: Times): VideoMeetingScheduleDay[] {
  // Rounds down to midnight UTC, so that the hours added below are hours of the UTC day.
  const today = Math.floor(now.getTime() / DAY) * DAY;
  // `getUTCDay()` is 0 on Sunday and 6 on Saturday, both 0 modulo 6, so the filter drops weekends.
  // The 21 days from tomorrow on are three full weeks, which leaves 15 days, each with one
  // interval from 14:00 to 17:00 UTC.
  return Array.from({ length: 21 }, (_, index) => today + (index + 1) * DAY)
    .filter((date) => new Date(date).getUTCDay() % 6)
    .map((date) => ({
      date: new Date(date),
      intervals: [{ startingTime: new Date(date + 14 * HOUR), endingTime: new Date(date + 17 * HOUR) }],
      available: true,
    }));
}
