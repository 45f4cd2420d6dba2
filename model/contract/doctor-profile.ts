import type { DoctorTestimonial } from '../records/doctor-profile';
import type { MedicalTest } from '../records/medical-test';
import type { AvailableIntervals } from '../records/video-meeting';

export type PublicTestimonial = Pick<
  DoctorTestimonial,
  'createdAt' | 'nickname' | 'userFeedbackText' | 'enchantedFeedbackText' | 'visibleToAll'
>;

export interface DoctorFeedbacks {
  /** The number of all public testimonials, not only of those in `feedbacks`. */
  numFeedbacks: number;
  showFeedbacks: boolean;
  /** Newest first. */
  feedbacks: PublicTestimonial[];
}

export interface DoctorProfileMethods {
  /** Returns the public testimonials at positions `start` to `end`, excluding `end`. */
  getDoctorFeedbacks(doctorId: string, start: number, end: number): DoctorFeedbacks;
  getDoctorAvailableIntervals(doctorId: string): AvailableIntervals;
  getAllMedicalTests(): MedicalTest[];
  getDoctorIdByVirtualPracticeUsername(username: string): string | null;
  /** Remembers that the signed-in patient has visited this doctor's practice page. */
  saveMyDoctor(doctorId: string): void;
}

export interface DoctorProfilePublications {
  /** The doctors with these ids, by default the online doctors. */
  doctors(doctorIds?: readonly string[]): void;
  doctorProfiles(doctorIds: readonly string[]): void;
}
