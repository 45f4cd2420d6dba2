/*
 * Builds the full set of conversations, covering many payment, assignment, answer and video
 * states. Small helpers inside demoQuestions each produce part of a question: asked supplies the
 * defaults, while sentTo and answered return fields to spread over them, and thread links finished
 * questions together. Cases written by hand come first, then pastConversations is mapped through
 * the same helpers. Times are relative to the Times object passed in, so the states keep their
 * distance from the present. Ids come from the short names given to asked, which lets one question
 * refer to another by name.
 */
import type { Question, QuestionAnswer, QuestionFile, QuestionTypeInfo } from '../../model/records/question';
import type { UserEnv } from '../../model/records/user';
import { getNextWeek } from '../../model/rules/consultation-dates';
import { DiscountType, ValueType } from '../../model/tables/codes';
import { HOUR, MINUTE } from '../../model/tables/durations';
import { SupportedInterpretationTypes } from '../../model/tables/interpretations';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { DefaultPriceSettings } from '../../model/tables/prices';
import { QuestionName } from '../../model/tables/question-kinds';
import { callPlace, videoRoom } from '../questions/calls';
import { cardiologist, demoId, doctorId, Times } from './demo-values';
import { videoMeetingDays } from './doctors';
import { pastConversations } from './past-conversations';
import { ion, maria, otherPatients } from './people';

/**
 * Standard prices come from the shared price table, so a change there carries over to the kinds
 * below that use it.
 */
const tariff = DefaultPriceSettings;
/**
 * Relies on the same order as the medical test list: report first, imaging second.
 */
const [report, imaging] = SupportedInterpretationTypes.map(({ name }) => name);

/**
 * Price is what the patient pays and doctorFee what the doctor gets, so a free question still has
 * a fee of 2.5 at a price of 0. The satisfies check validates each entry while keeping the exact
 * keys. These objects are shared between questions, so a question with another price must spread a
 * copy, as the discounted one does: 80 less 20 percent gives 64.
 */
const kinds = {
  simple: {
    name: QuestionName.SIMPLE,
    price: tariff.basePrice,
    doctorFee: tariff.baseFee,
    responseTimeHours: 24,
  },
  followUp: {
    name: QuestionName.FOLLOWUP,
    price: tariff.followupPrice,
    doctorFee: tariff.followupFee,
    responseTimeHours: 24,
  },
  clarification: { name: QuestionName.CLARIFICATION, price: 0, doctorFee: 0 },
  free: { name: QuestionName.FREE, price: 0, doctorFee: 2.5, responseTimeHours: 72 },
  practice: { name: QuestionName.VIRTUALPRACTICE, price: 50, doctorFee: 35, isForVirtualPractice: true },
  videoMeeting: {
    name: QuestionName.VIDEO_MEETING,
    price: tariff.videoMeetingBasePrice,
    doctorFee: tariff.videoMeetingFee,
  },
} satisfies Record<string, QuestionTypeInfo>;

/**
 * These file objects are reused by several questions, so treat them as read-only. The expired
 * conversation writes its own file entries instead, because its older format lacks the type or
 * uses other field names.
 */
const ecg: QuestionFile = { uuid: 'ekg.png', type: 'image/png' };
const eczema: QuestionFile = { uuid: 'eczema.png', type: 'image/png' };
const xRay: QuestionFile = { uuid: 'radiografie.png', type: 'image/png' };
const bloodTests: QuestionFile = { uuid: 'analize.pdf', type: 'application/pdf' };

/**
 * The same device description serves all questions. The user and date are left out of the type
 * because asked fills them in from the owner and the creation time.
 */
const phone: Omit<UserEnv, 'userId' | 'date'> = {
  appVersion: '1.9.171',
  isPhoneApp: false,
  screenWidth: 412,
  screenHeight: 915,
  name: 'Chrome Mobile',
  version: '138.0',
  product: null,
  manufacturer: null,
  layout: 'Blink',
  os: 'Android 15',
  description: 'Chrome Mobile 138.0 on Android 15',
  prerelease: null,
  userAgent: null,
};

/**
 * The rootUrl is needed just for the call place of the remote consultation. The result depends on
 * the given times, so data that has to agree on dates should be built from the same Times object.
 */
export function demoQuestions(times: Times, rootUrl: string): Question[] {
  // These functions are called on their own, detached from times, so they must not depend on this.
  // They also have to accept fractions: hoursAgo(0.4) means 24 minutes ago.
  const { hoursAgo, daysAgo, now } = times;

  // Despite the name, this also describes payments that did not go through: pass another code for
  // a pending, failed or refunded one. It returns a list with a single transaction dated at the
  // given time.
  const paid = (at: Date, errorCode: number = MobilpayErrorCode.APPROVED) => [{ errorCode, updatedAt: at }];

  // Gives a question everything it needs to be valid: Maria as owner, a simple paid type, no
  // doctors and no answers. The name seeds the id, so it must be unique among the calls. Callers
  // list only what differs from the defaults.
  const asked = (name: string, createdAt: Date, fields: Partial<Question>): Question => {
    // Some names are repeated elsewhere to reach the same id: the second opinion points to
    // extrasistole, and the remote consultation passes its own id to callPlace. Rename both places
    // together.
    const _id = demoId(name);
    // Worked out before the object is built because userEnv needs the same user as the question.
    // Leave owner out to get the default; an explicit undefined would be copied back over it by
    // the spread below.
    const owner = fields.owner ?? maria;
    // The fields are spread last so that they override the defaults. The override is shallow:
    // passing patientDetails replaces the whole object, which is why the question about the cough
    // has no nickname. baseId starts as the question's own id, and thread changes it for questions
    // in a chain.
    return {
      _id,
      baseId: _id,
      index: 0,
      owner,
      createdAt,
      updatedAt: createdAt,
      patientDetails: { nickname: 'Mara', age: 36, gender: 'female', city: 'Ploiești', emotionalState: 1 },
      type: kinds.simple,
      transactions: paid(createdAt),
      assignedDoctors: [],
      answers: [],
      userEnv: { ...phone, userId: owner, date: createdAt },
      ...fields,
    };
  };

  // Offers the question to one or more doctors at the same moment without anyone accepting it. To
  // show a question accepted but not yet answered, add acceptedBy and acceptedAt after this
  // spread, as the blood pressure question does: assigned 6 hours ago, accepted 1 hour ago. The
  // advertised response time is 3 hours in each case.
  const sentTo = (at: Date, ...doctors: string[]): Partial<Question> => ({
    assignedDoctors: doctors.map((doctor) => ({ doctorId: doctor, assignedAt: at })),
    advertisedResponseTime: { initialDoctor: 3 * HOUR },
  });

  // Describes a question that one doctor saw, accepted and answered, with all of that happening at
  // the same instant. It leaves assignedDoctors alone, so the list stays empty and notificationsOf
  // makes no assignment entry for that doctor. The extra fields are spread last to override the
  // answer's defaults: seen set to undefined makes the latest reflux answer count as unviewed.
  // Pass assignedAt no later than at.
  const answered = (
    assignedAt: Date,
    doctor: string,
    at: Date,
    answer: string,
    more: Partial<QuestionAnswer> = {},
  ): Partial<Question> => ({
    assignedAt,
    acceptedBy: doctor,
    acceptedAt: at,
    updatedAt: at,
    seenByDoctorsArray: [{ doctorId: doctor, seenAt: at }],
    answers: [
      {
        doctorId: doctor,
        answer,
        createdAt: at,
        updatedAt: at,
        files: [],
        freeClarificationRequired: false,
        seen: true,
        ...more,
      },
    ],
  });

  // Links questions into one conversation, so they must be given in chronological order. All of
  // them take the first one's id as baseId, and parentId and childId point to the neighbours. For
  // the three reflux questions the indexes are 0, 1 and 2; the first has no parent and the last no
  // child, because reading past either end gives undefined. The questions are copied, not changed.
  const thread = (...questions: Question[]): Question[] =>
    questions.map((question, index) => ({
      ...question,
      baseId: questions[0]!._id,
      index,
      parentId: questions[index - 1]?._id,
      childId: questions[index + 1]?._id,
    }));

  // Named because they appear several times. Within an answered question, chosenDoctor and the
  // answering doctor have to stay the same person.
  const gastroenterologist = doctorId('Gastroenterologie');
  const psychologist = doctorId('Psihologie');
  const dermatologist = doctorId('Dermatovenerologie');
  // Takes the second meeting day and later its first interval, so videoMeetingDays must return at
  // least two days and that day must have an interval. Using the doctors' own schedule keeps the
  // booked slot inside an offered window.
  const nextMeeting = videoMeetingDays(times)[1]!;
  // In milliseconds. It is both the length of a slot and the grid to which the current time is
  // rounded.
  const halfHour = 30 * MINUTE;
  // Expects a start in milliseconds and ends the slot half an hour later. The meeting happening
  // now rounds the current time down to the half hour, so at 10:47 UTC it runs from 10:30 to 11:00
  // and a start at exactly 10:30 stays as it is.
  const slotFrom = (start: number) => ({
    startingTime: new Date(start),
    endingTime: new Date(start + halfHour),
  });
  // The remote consultation uses the third and fourth entries, so at least four are needed. The
  // confirmed date reuses the third one with the same hour and minute, which makes it match the
  // patient's first proposal.
  const week = getNextWeek(now);

  // Each entry stands for a particular situation, so check what it demonstrates before editing it.
  // Amounts that appear in two places have to agree: the imaging question asks for 150 and 90, and
  // its type carries the sum of 240, with fees of 70 and 40 adding up to 110. Fields written after
  // a sentTo or answered spread override it, and the expired conversation depends on that to clear
  // seenByDoctorsArray and set seenByDoctor instead.
  const current = [
    asked('palpitații', hoursAgo(3), {
      chosenDoctor: cardiologist,
      title: 'Palpitații de o săptămână',
      description:
        'Bună ziua! De o săptămână simt, mai ales seara, că inima „sare” o bătaie și apoi bate mai tare. Durează câteva secunde și se repetă de 10-15 ori pe zi. Nu am dureri și nu am leșinat. Beau două cafele pe zi și am o perioadă grea la serviciu. Am făcut ieri un EKG și analize, pe care le atașez. Este ceva grav? Pot continua să alerg?',
      patientDetails: { nickname: 'Mara', age: 36, gender: 'female', city: 'Ploiești', emotionalState: 6 },
      files: [ecg, bloodTests],
      ...sentTo(hoursAgo(3), cardiologist),
    }),
    asked('tensiune', hoursAgo(7), {
      owner: ion,
      chosenDoctor: 'auto',
      title: 'Tensiune mare la tatăl meu',
      description:
        'Tatăl meu, 67 de ani, are de trei zile tensiunea 165 cu 95 dimineața, deși își ia pastila. Seara scade la 140 cu 85. Nu are alte simptome. Trebuie schimbat tratamentul?',
      patientDetails: { nickname: 'Ion', age: 67, gender: 'male', city: 'Galați', emotionalState: 6 },
      transactions: paid(hoursAgo(7), MobilpayErrorCode.MANUAL_PAYMENT),
      note: { content: 'A plătit prin transfer bancar.', updatedAt: hoursAgo(7) },
      ...sentTo(hoursAgo(6), cardiologist),
      acceptedBy: cardiologist,
      acceptedAt: hoursAgo(1),
      seenByDoctorsArray: [{ doctorId: cardiologist, seenAt: hoursAgo(1) }],
    }),

    asked('tuse', hoursAgo(1.4), {
      owner: otherPatients[0],
      chosenDoctor: 'auto',
      title: 'Tuse seacă de trei săptămâni',
      description:
        'Am tușit toată luna, mai ales noaptea. Nu am febră și nu fumez. Am luat un sirop de la farmacie, dar nu m-a ajutat. La ce doctor ar trebui să merg?',
      patientDetails: { age: 44, gender: 'male', city: 'Iași', emotionalState: 3 },
    }),

    asked('plată în așteptare', hoursAgo(0.6), {
      chosenDoctor: doctorId('Obstetrică-Ginecologie'),
      title: 'Întârziere de zece zile',
      description: 'Am o întârziere de zece zile, iar testul de sarcină este negativ. Cât să mai aștept?',
      transactions: paid(hoursAgo(0.6), MobilpayErrorCode.PENDING),
    }),
    asked('plată eșuată', daysAgo(2), {
      chosenDoctor: doctorId('Urologie'),
      title: 'Usturimi la urinat',
      description: 'Am usturimi la urinat de două zile, fără febră. Ce analize ar trebui să fac?',
      transactions: paid(daysAgo(2), MobilpayErrorCode.INSUFFICIENT_FUNDS),
    }),
    asked('plată returnată', daysAgo(11), {
      chosenDoctor: doctorId('Neurologie'),
      title: 'Amorțeli în mâna stângă',
      description: 'Mă trezesc noaptea cu mâna stângă amorțită. Trece după ce o mișc puțin.',
      updatedAt: daysAgo(9),
      transactions: paid(daysAgo(9), MobilpayErrorCode.PAYMENT_REFUNDED),
    }),

    asked('primul doctor disponibil', hoursAgo(0.4), {
      chosenDoctor: 'dynamic',
      preference: 'Dermatovenerologie',
      title: 'Înțepătură care s-a umflat',
      description: 'M-a înțepat ceva aseară la gleznă. Locul este roșu, cald și mai mare decât ieri.',
      numberOfGroupsAssigned: 1,
      ...sentTo(hoursAgo(0.4), dermatologist, doctorId('Dermatovenerologie', 2)),
    }),
    asked('febră', hoursAgo(5), {
      owner: ion,
      chosenDoctor: doctorId('Pediatrie'),
      title: 'Febră după vaccin',
      description: 'Băiatul nostru de un an are 38,2 după vaccinul de ieri. Îi dăm ceva sau așteptăm?',
      patientDetails: { nickname: 'Ion', age: 1, gender: 'male', city: 'Galați', emotionalState: 6 },
      type: kinds.free,
      transactions: [],
      ...sentTo(hoursAgo(5), doctorId('Pediatrie')),
    }),
    asked('tremur', hoursAgo(20), {
      chosenDoctor: doctorId('Neurologie'),
      title: 'Mâna bunicii tremură',
      description:
        'De câteva luni, bunicii îi tremură mâna dreaptă când stă liniștită. Când ia paharul, tremurul dispare. Am atașat o filmare. La ce medic mergem întâi?',
      patientDetails: { nickname: 'Mara', age: 74, gender: 'female', city: 'Ploiești', emotionalState: 2 },
      video: { uuid: 'tremor.webm', type: 'video/webm' },
      type: { ...kinds.simple, price: 64 },
      discountProperties: {
        value: 20,
        valueType: ValueType.PERCENTAGE,
        discountType: DiscountType.MARKETING,
        oldPrice: 80,
      },
      credits: 10,
      ...sentTo(hoursAgo(20), doctorId('Neurologie')),
    }),

    asked('eczemă', daysAgo(1.2), {
      chosenDoctor: dermatologist,
      title: 'Pată roșie pe antebraț',
      description: 'De două săptămâni am o pată roșie, aspră, care mă mănâncă noaptea.',
      files: [eczema],
      ...answered(
        daysAgo(1.2),
        dermatologist,
        hoursAgo(22),
        'Bună ziua! Ca să vă pot răspunde, spuneți-mi, vă rog, dacă ați schimbat recent detergentul sau o cremă și dacă mai aveți astfel de pete în altă parte. Dacă da, trimiteți-mi și o fotografie.',
        { freeClarificationRequired: true, imagesInClarifications: true },
      ),
    }),
    ...thread(
      asked('reflux', daysAgo(6), {
        chosenDoctor: gastroenterologist,
        title: 'Arsuri după fiecare masă',
        description: 'Am arsuri în capul pieptului după aproape fiecare masă, de vreo două luni.',
        ...answered(
          daysAgo(6),
          gastroenterologist,
          daysAgo(5.8),
          'Bună ziua! Arsurile apar și noaptea? Ați slăbit sau înghițiți cu greutate? Ce medicamente luați?',
          { freeClarificationRequired: true },
        ),
      }),
      asked('reflux, clarificare', daysAgo(5.6), {
        chosenDoctor: gastroenterologist,
        title: 'Arsuri după fiecare masă',
        description:
          'Da, și noaptea, dacă mănânc târziu. Nu am slăbit, înghit bine. Nu iau niciun medicament.',
        type: kinds.clarification,
        isFreeClarification: true,
        ...answered(
          daysAgo(5.6),
          gastroenterologist,
          daysAgo(5.4),
          'Mulțumesc! Tabloul este de reflux gastroesofagian, fără semne de alarmă. Timp de o lună: ultima masă cu trei ore înainte de culcare, capul patului ridicat cu 15 cm și fără cafea pe stomacul gol. Dacă după o lună nu este mai bine, sau dacă apar scădere în greutate, vărsături cu sânge ori dificultăți la înghițire, este nevoie de o endoscopie.',
          { feedback: { thumbsUpOrDown: 'up', createdAt: daysAgo(5) } },
        ),
      }),
      asked('reflux, întrebare suplimentară', daysAgo(1), {
        chosenDoctor: gastroenterologist,
        title: 'Pot lua ceva pentru arsuri?',
        description: 'Este mai bine, dar tot am arsuri de două ori pe săptămână. Pot lua ceva fără rețetă?',
        type: kinds.followUp,
        ...answered(
          daysAgo(1),
          gastroenterologist,
          hoursAgo(2),
          'Mă bucur că este mai bine! La două episoade pe săptămână puteți lua, la nevoie, un antiacid pe bază de alginat, după masă și la culcare. Nu îl luați odată cu alte medicamente: lăsați două ore între ele. Dacă ajungeți să aveți nevoie de el zilnic, scrieți-mi.',
          { seen: undefined },
        ),
      }),
    ),

    asked('extrasistole', daysAgo(8), {
      chosenDoctor: cardiologist,
      title: 'Extrasistole pe holter',
      description:
        'Holterul arată 850 de extrasistole ventriculare în 24 de ore. Ecografia inimii este normală. Am nevoie de tratament?',
      files: [ecg],
      ...answered(
        daysAgo(8),
        cardiologist,
        daysAgo(7.9),
        'Bună ziua! Cu o ecografie normală, 850 de extrasistole pe zi nu sunt periculoase și, de regulă, nu se tratează. Reduceți cafeaua și alcoolul, dormiți suficient și verificați potasiul și magneziul. Refaceți holterul peste un an. Veniți mai repede dacă leșinați, dacă simțiți bătăi rapide care nu se opresc sau dacă obosiți mult mai ușor decât înainte.',
        {
          feedback: {
            thumbsUpOrDown: 'up',
            thumbApproved: true,
            userFeedbackText: 'M-a liniștit complet. Am înțeles, în sfârșit, ce scrie pe holter.',
            nickname: 'Mara',
            createdAt: daysAgo(7),
            approved: true,
            visibleToAll: true,
          },
        },
      ),
    }),
    asked('a doua opinie', daysAgo(3), {
      chosenDoctor: doctorId('Cardiologie', 2),
      title: 'Extrasistole pe holter',
      description:
        'Holterul arată 850 de extrasistole ventriculare în 24 de ore. Ecografia inimii este normală. Am nevoie de tratament?',
      files: [ecg],
      type: { ...kinds.simple, duplicateQuestionId: demoId('extrasistole') },
      ...sentTo(daysAgo(3), doctorId('Cardiologie', 2)),
    }),

    asked('analize', daysAgo(4), {
      chosenDoctor: 'interpret-medical-test',
      title: 'Interpretare analize de sânge',
      description: 'Sunt obosită de câteva luni. Ce înseamnă feritina scăzută?',
      medicalTests: [
        {
          medicalTestType: { ro: 'Analize de sânge', en: 'Blood tests' },
          medicalTestSubtype: { ro: 'Hemoleucogramă', en: 'Complete blood count' },
          interpretationType: report,
          files: [bloodTests],
          price: 50,
          fee: 20,
        },
      ],
      type: { ...kinds.simple, price: 50, doctorFee: 20 },
      ...answered(
        daysAgo(4),
        doctorId('Hematologie'),
        daysAgo(3.8),
        'Bună ziua! Analizele arată o anemie ușoară prin lipsă de fier: hemoglobina este puțin scăzută, iar feritina, adică rezerva de fier, este foarte mică. Oboseala se explică astfel. Medicul de familie vă poate prescrie fier pentru trei luni; important este și să aflăm cauza, cel mai des menstruațiile abundente.',
      ),
    }),
    asked('imagistică', daysAgo(0.8), {
      chosenDoctor: 'interpret-medical-test',
      title: 'RMN și radiografie de genunchi',
      description: 'M-am răsucit la schi acum trei săptămâni. Aș vrea o a doua opinie asupra imaginilor.',
      medicalImagistics: [
        {
          medicalImagisticType: { ro: 'RMN', en: 'MRI' },
          medicalImagisticSubtype: [{ ro: 'Genunchi', en: 'Knee' }],
          interpretationType: imaging,
          files: [xRay],
          archive: [{ uuid: 'rmn.zip', type: 'application/zip', name: 'RMN-genunchi-drept.zip' }],
          uploadLink: '',
          uploadLinkInfo: '',
          price: 150,
          fee: 70,
        },
        {
          medicalImagisticType: { ro: 'Radiografie', en: 'X-ray' },
          medicalImagisticSubtype: [
            { ro: 'Genunchi', en: 'Knee' },
            { ro: 'Coloană vertebrală', en: 'Spine' },
          ],
          interpretationType: imaging,
          files: [],
          archive: [],
          uploadLink: 'https://example.org/imagistica/7f3a',
          uploadLinkInfo: 'Utilizator: pacient\nParola: data nașterii (ZZLLAAAA)',
          price: 90,
          fee: 40,
        },
      ],
      type: { ...kinds.simple, price: 240, doctorFee: 110 },
      ...sentTo(daysAgo(0.8), doctorId('Radiologie și imagistică medicală')),
    }),

    asked('câine', daysAgo(5), {
      chosenDoctor: doctorId('Medicină veterinară'),
      title: 'Câinele nu mai vrea mâncare uscată',
      description: 'De trei zile, Azor lasă bobițele neatinse, dar mănâncă pui fiert. Este vesel și bea apă.',
      patientDetails: {
        nickname: 'Azor',
        age: 7,
        gender: 'mascul',
        city: 'Ploiești',
        veterinary: { animalType: 'Câine', breed: 'Metis', weight: 18, sterilised: 'yes' },
      },
      ...answered(
        daysAgo(5),
        doctorId('Medicină veterinară'),
        daysAgo(4.9),
        'Bună ziua! Un câine vesel, care bea apă și mănâncă pui, are cel mai des o problemă la dinți. Priviți-i gingiile și măselele din spate: roșeața, tartrul sau mirosul urât înseamnă un control stomatologic. Până atunci înmuiați bobițele în apă călduță.',
        { feedback: { thumbsUpOrDown: 'up', createdAt: daysAgo(4) } },
      ),
    }),
    asked('încheiată', daysAgo(7), {
      chosenDoctor: doctorId('Farmacie'),
      title: 'Test',
      description: 'Am apăsat din greșeală, nu am nicio întrebare.',
      noAnswerNeeded: true,
    }),

    asked('cabinet', daysAgo(48), {
      chosenDoctor: cardiologist,
      title: 'Control după schimbarea tratamentului',
      description: 'Bună ziua, doamna doctor! Tensiunea este acum în jur de 125 cu 80. Continui la fel?',
      type: kinds.practice,
      source: 'cv-ana.padureanu',
      ...answered(
        daysAgo(48),
        cardiologist,
        daysAgo(47),
        'Bună, Mara! Valorile sunt foarte bune. Continuăm la fel și ne vedem la control peste șase luni, cu analizele făcute înainte.',
      ),
    }),
    asked('consultație la distanță', daysAgo(3.5), {
      chosenDoctor: cardiologist,
      title: 'Rezultatul testului de efort',
      description: 'Aș vrea să discutăm rezultatul testului de efort.',
      type: {
        name: 'Cerere consultație video',
        price: 120,
        doctorFee: 84,
        isForVirtualPractice: true,
      },
      remoteConsultation: {
        voiceOrVideo: 'video',
        maxDuration: 20,
        consultationDates: [
          { date: week[2]!, hour: '18', minute: '30', isFromPatient: true },
          { date: week[3]!, hour: '19', minute: '00', isFromPatient: true },
        ],
      },
      ...answered(
        daysAgo(3.5),
        cardiologist,
        daysAgo(3),
        'Bună, Mara! Ne auzim la ora aleasă. Pregătiți, vă rog, rezultatul testului și lista de medicamente.',
        {
          remoteConsultation: {
            finalConsultationDate: { date: week[2]!, hour: '18', minute: '30' },
            ...callPlace({ rootUrl }, demoId('consultație la distanță')),
          },
        },
      ),
    }),
    asked('consultație video', daysAgo(1.5), {
      chosenDoctor: psychologist,
      title: 'Atacuri de panică în trafic',
      description: 'De o lună mi se face rău la volan. Aș vrea să vorbim despre ce pot face.',
      type: kinds.videoMeeting,
      isVideoMeeting: true,
      videoMeetingDetails: {
        date: nextMeeting.date,
        interval: slotFrom(nextMeeting.intervals[0]!.startingTime.getTime()),
        ...videoRoom('panica-in-trafic'),
      },
      ...sentTo(daysAgo(1.5), psychologist),
    }),
    // This video meeting takes place when the platform starts.
    asked('consultație video, acum', daysAgo(2.5), {
      chosenDoctor: psychologist,
      title: 'Somn agitat',
      description: 'Adorm greu și mă trezesc la fiecare două ore.',
      type: kinds.videoMeeting,
      isVideoMeeting: true,
      videoMeetingDetails: {
        date: new Date(now.toISOString().slice(0, 10)),
        interval: slotFrom(Math.floor(now.getTime() / halfHour) * halfHour),
        ...videoRoom('somn-agitat'),
      },
      ...sentTo(daysAgo(2.5), psychologist),
    }),

    // An expired conversation, stored in an older format.
    asked('expirată', daysAgo(60), {
      chosenDoctor: doctorId('Medicină internă'),
      title: 'Amețeli dimineața',
      description: 'Amețesc când mă ridic repede din pat. Am atașat ultimele analize.',
      files: [{ uuid: 'ekg.png' }],
      firstQuestion: true,
      medicalTests: [
        {
          medicalTestType: { ro: 'Analize de sânge', en: 'Blood tests' },
          medicalTestSubtype: { ro: 'Biochimie', en: 'Biochemistry' },
          interpretationType: { ro: { name: 'Raport medical' }, en: { name: 'Medical report' } },
          files: [{ fileId: 'analize.pdf', fileType: 'pdf' }],
        },
      ],
      ...answered(
        daysAgo(60),
        doctorId('Medicină internă'),
        daysAgo(59),
        'Bună ziua! Cel mai probabil tensiunea scade când vă ridicați brusc. Stați un minut pe marginea patului, beți un pahar cu apă și măsurați tensiunea culcat și apoi în picioare, timp de o săptămână.',
      ),
      seenByDoctorsArray: undefined,
      seenByDoctor: true,
    }),
  ];

  // Turns each stored conversation into an answered question by the cardiologist. Where feedback
  // is absent, the && keeps it undefined. Otherwise the defaults come first and the stored
  // feedback is spread over them, so a given nickname replaces the blank one.
  const past = pastConversations.map(({ title, description, answer, age, gender, feedback }, index) => {
    // Age of the question in days: 12 for the first, 23 for the second, 34 for the third. The
    // answer follows 0.2 days later, which is 4.8 hours, and the feedback one day after the
    // question, so the three events stay in order.
    const at = 12 + index * 11;
    // The remainders spread variety over the list. Owners rotate through otherPatients and would
    // start again after the last one, every third question, beginning with index 2, was sent to
    // auto instead of a chosen doctor, and the emotional state runs from 0 to 7 before repeating.
    return asked(`conversație ${index}`, daysAgo(at), {
      owner: otherPatients[index % otherPatients.length]!,
      chosenDoctor: index % 3 === 2 ? 'auto' : cardiologist,
      title,
      description,
      patientDetails: { age, gender, emotionalState: index % 8 },
      ...answered(daysAgo(at), cardiologist, daysAgo(at - 0.2), answer, {
        feedback: feedback && {
          thumbsUpOrDown: 'up',
          thumbApproved: true,
          createdAt: daysAgo(at - 1),
          nickname: '',
          ...feedback,
        },
      }),
    });
  });

  // The list is not sorted by date: the hand-written cases come first in their own order, then the
  // past ones from newest to oldest. Code that needs a strict time order has to sort it.
  return [...current, ...past];
}
