import type { DoctorProfileMethods, DoctorProfilePublications } from '../../model/contract/doctor-profile';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { User } from '../../model/records/user';
import { generateTimeSlots, timeSlotIsAvailable } from '../../model/rules/video-meeting-slots';
import { Call, Handlers, PublicationHandlers, requireUser } from '../ddp/handlers';

/** May be sent questions now. */
export const isOnline = (profile: DoctorProfile | undefined): boolean =>
  !!profile?.verified && profile.status === 'green';

const findDoctors = ({ users }: Call, matches: (doctor: User) => unknown) => ({
  users: users.find((user) => user.roles?.includes('doctor') && matches(user)),
});

export const doctorProfileMethods: Handlers<DoctorProfileMethods> = {
  getDoctorFeedbacks({ users }, doctorId, start, end) {
    const visible = (users.get(doctorId)?.doctorProfile?.feedbacks ?? [])
      .filter(({ visibleToAll }) => visibleToAll)
      .sort((a, b) => Number(b.createdAt) - Number(a.createdAt));
    return {
      numFeedbacks: visible.length,
      showFeedbacks: visible.length > 0,
      feedbacks: visible.slice(start, end).map(({ nickname, createdAt, userFeedbackText, visibleToAll }) => ({
        // Some patients sign with their e-mail address.
        nickname: nickname?.split('@')[0],
        createdAt,
        userFeedbackText,
        visibleToAll,
      })),
    };
  },
  getDoctorAvailableIntervals({ videoMeetingsSchedules, questions, now }, doctorId) {
    const offered = videoMeetingsSchedules.get(doctorId)?.schedule.filter(({ available }) => available) ?? [];
    const booked = questions.find(({ chosenDoctor }) => chosenDoctor === doctorId);
    const days = offered.map(({ date, intervals }) => {
      const free = intervals
        .flatMap(({ startingTime, endingTime }) => generateTimeSlots(startingTime, endingTime))
        .filter(
          (interval) =>
            interval.startingTime > now() && timeSlotIsAvailable(booked, doctorId, { date, interval }),
        );
      return [date.toISOString().slice(0, 10), free] as const;
    });
    return Object.fromEntries(days.filter(([, free]) => free.length).sort());
  },
  getAllMedicalTests: ({ medicalTests }) => medicalTests.find(),
  getDoctorIdByVirtualPracticeUsername: ({ users }, username) =>
    users.findOne(({ doctorProfile }) => doctorProfile?.virtualPractice?.username === String(username))
      ?._id ?? null,
  saveMyDoctor(call, doctorId) {
    const { _id, patientProfile } = requireUser(call);
    const known = patientProfile?.myDoctors ?? [];
    // Other people have no doctors, and the latest one stands last.
    if (!patientProfile || known.at(-1) === doctorId || !call.users.get(doctorId)?.doctorProfile) return;
    call.users.update(_id, {
      patientProfile: { ...patientProfile, myDoctors: [...known.filter((id) => id !== doctorId), doctorId] },
    });
  },
};

export const doctorProfilePublications: PublicationHandlers<DoctorProfilePublications> = {
  doctors: (call, doctorIds) =>
    findDoctors(call, ({ _id, doctorProfile }) =>
      doctorIds ? doctorIds.includes(_id) : isOnline(doctorProfile),
    ),
  doctorProfiles: (call, doctorIds) => findDoctors(call, ({ _id }) => doctorIds.includes(_id)),
};
