/*
 * Gives administrators usage figures and machine load, and lets them switch feature flags and a
 * doctor's video meetings. forAdministrators wraps the whole table of handlers, so no handler
 * checks the role itself.
 */
import { cpus, loadavg } from 'node:os';
import type { ControlPanelMethods } from '../../model/contract/control-panel';
import type { UserRole } from '../../model/records/user';
import { FlagTypes } from '../../model/tables/feature-flags';
import { RequestContext, forAdministrators, Handlers } from '../ddp/handlers';
import { changeDoctorProfile } from '../doctors/doctor-profile';

const numberOf = (call: RequestContext, role: UserRole) =>
  call.users.find(({ roles }) => roles?.includes(role)).length;

export const controlPanelMethods = forAdministrators({
  getPatientCount: (call) => numberOf(call, 'patient'),
  getDoctorCount: (call) => numberOf(call, 'doctor'),
  getQuestionCount: ({ questions }) => questions.find().length,
  getActiveConnectionsCount: ({ connections }) => connections.find(({ online }) => online).length,
  // Takes the one-minute load average per core as a percentage: a load of 3 on 4 cores gives 75. A
  // longer queue is capped at 100.
  getCpuLoad: () => Math.min(100, Math.round((loadavg()[0]! / cpus().length) * 100)),
  // The result is in mebibytes, not a percentage like the CPU load.
  getMemoryLoad: () => Math.round(process.memoryUsage.rss() / 2 ** 20),
  toggleFlagState({ flags }, flagId, active) {
    flags.update(flagId, { active: !!active });
  },
  updateVideoFlagSettingForCategory({ flags }, category, isSupported) {
    const { _id, categories = [] } = flags.findOne(({ label }) => label === FlagTypes.VIDEO_FILES.label)!;
    // Removing the category first keeps it from being listed twice when it is switched on again.
    const others = categories.filter((other) => other !== category);
    flags.update(_id, { categories: isSupported ? [...others, category] : others });
  },
  updateVideoMeetingValueForDoctor(call, doctorId, isOffered) {
    changeDoctorProfile(call, doctorId, { videoMeeting: isOffered === true });
  },
} satisfies Handlers<ControlPanelMethods>);
