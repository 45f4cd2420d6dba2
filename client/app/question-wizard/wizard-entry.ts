/** The kind of question with which the wizard opens. */
export interface WizardEntry {
  isFollowUp: boolean;
  /** The reply to a doctor who asked for it. */
  isFreeClarification: boolean;
  isVideoMeeting: boolean;
}

const question: WizardEntry = { isFollowUp: false, isFreeClarification: false, isVideoMeeting: false };
const followUp: WizardEntry = { ...question, isFollowUp: true };

/** By the state that the outlet is opened with. Any other state is a step of a wizard that is gone. */
export const wizardEntries: Partial<Record<string, WizardEntry>> = {
  'open-modal': question,
  'open-followup-modal': followUp,
  // Whether the doctor answers for free stands in the doctor's record.
  'open-free-followup-modal': followUp,
  'open-free-clarification-modal': { ...followUp, isFreeClarification: true },
  'open-video-meeting-modal': { ...question, isVideoMeeting: true },
  'open-video-meeting-modal-followup': { ...followUp, isVideoMeeting: true },
};
