/*
 * Answers the calls and subscriptions through which visitors look up doctors, their testimonials,
 * free slots and practice pages, and lets signed-in patients remember doctors. Both publications
 * select through one query that requires the doctor role, so the id of any other user gives no
 * record.
 */
import type { DoctorProfileMethods, DoctorProfilePublications } from '../../model/contract/doctor-profile';
import type { User } from '../../model/records/user';
import { pick } from '../../model/rules/pick';
import { takesQuestions } from '../../model/rules/question-doctors';
import { RequestContext, Handlers, PublicationHandlers, requireUser } from '../ddp/handlers';
import { practiceOwner } from '../doctors/doctor-profile';
import { choosableDoctor } from '../doctors/outlines';
import { freeSlots } from '../questions/slots';

const findDoctors = ({ users }: RequestContext, matches: (doctor: User) => unknown) => ({
  users: users.find((user) => user.roles?.includes('doctor') && matches(user)),
});

export const doctorProfileMethods = {
  getDoctorFeedbacks({ users }, doctorId, start, end) {
    // The filter makes a new array, so sorting it leaves the stored testimonials in their order.
    // An unknown doctor gives an empty list, not an error.
    const visible = (users.get(doctorId)?.doctorProfile?.feedbacks ?? [])
      .filter(({ visibleToAll }) => visibleToAll)
      .sort((a, b) => Number(b.createdAt) - Number(a.createdAt));
    return {
      numFeedbacks: visible.length,
      showFeedbacks: visible.length > 0,
      feedbacks: visible.slice(start, end).map((testimonial) => ({
        ...pick(testimonial, ['createdAt', 'visibleToAll', 'userFeedbackText', 'enchantedFeedbackText']),
        // Some patients use their e-mail address as their nickname.
        nickname: testimonial.nickname?.split('@')[0],
      })),
    };
  },
  getDoctorAvailableIntervals: freeSlots,
  getAllMedicalTests: ({ medicalTests }) => medicalTests.find(),
  getDoctorIdByVirtualPracticeUsername: (call, username) =>
    // User names are stored in lower case, but visitors may type the URL differently.
    practiceOwner(call, String(username).toLowerCase())?._id ?? null,
  saveMyDoctor(call, doctorId) {
    const { _id, patientProfile } = requireUser(call);
    const known = patientProfile?.myDoctors ?? [];
    // The latest doctor is at the end of the list.
    if (!patientProfile || known.at(-1) === doctorId || !call.users.get(doctorId)?.doctorProfile) return;
    // Removing the id before appending it keeps the list free of duplicates and moves a doctor who
    // is saved again to the end.
    call.users.update(_id, {
      patientProfile: { ...patientProfile, myDoctors: [...known.filter((id) => id !== doctorId), doctorId] },
    });
  },
} satisfies Handlers<DoctorProfileMethods>;

export const doctorProfilePublications = {
  doctors(call, doctorIds) {
    // Doctors requested by id are found even if they don't take questions at the moment; only the
    // general list below applies that condition.
    if (doctorIds) return findDoctors(call, ({ _id }) => doctorIds.includes(_id));
    const { users: records } = findDoctors(call, ({ doctorProfile }) => takesQuestions(doctorProfile));
    // The general list is sent through choosableDoctor, unlike the records requested by id.
    return { users: { records, part: choosableDoctor } };
  },
  doctorProfiles: (call, doctorIds) => findDoctors(call, ({ _id }) => doctorIds.includes(_id)),
} satisfies PublicationHandlers<DoctorProfilePublications>;
