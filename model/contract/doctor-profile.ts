import type { DoctorTestimonial } from '../records/doctor-profile';
import type { MedicalTest } from '../records/medical-test';
import type { AvailableIntervals } from '../records/video-meeting';

/** What anybody may read of a testimonial. */
export type PublicTestimonial = Pick<
  DoctorTestimonial,
  'createdAt' | 'nickname' | 'userFeedbackText' | 'visibleToAll'
>;

export interface DoctorFeedbacks {
  /** Of all the doctor's testimonials that anybody may read. */
  numFeedbacks: number;
  /** Whether screens may show them. */
  showFeedbacks: boolean;
  /** Those asked for, newest first. */
  feedbacks: PublicTestimonial[];
}

/** What a doctor's public page and practice page call. */
export interface DoctorProfileMethods {
  /** From the position `start` up to `end`, which is left out. */
  getDoctorFeedbacks(doctorId: string, start: number, end: number): DoctorFeedbacks;
  /** The free slots of a doctor with video meetings. */
  getDoctorAvailableIntervals(doctorId: string): AvailableIntervals;
  /** The whole catalogue. */
  getAllMedicalTests(): MedicalTest[];
  getDoctorIdByVirtualPracticeUsername(username: string): string | null;
  /** The calling patient came through the doctor's practice page. */
  saveMyDoctor(doctorId: string): void;
}

export interface DoctorProfilePublications {
  /** The doctors with these ids, or else all who are online. */
  doctors(doctorIds?: readonly string[]): void;
  doctorProfiles(doctorIds: readonly string[]): void;
}
