export interface WizardEntry {
  isFollowUp: boolean;
  /** True for the reply to a doctor's request for clarification. */
  isFreeClarification: boolean;
  isVideoMeeting: boolean;
}

const question: WizardEntry = { isFollowUp: false, isFreeClarification: false, isVideoMeeting: false };
const followUp: WizardEntry = { ...question, isFollowUp: true };

/** The kinds of questions, by the `state` in the URL that opens the wizard. */
export const wizardEntries: Partial<Record<string, WizardEntry>> = {
  'open-modal': question,
  'open-followup-modal': followUp,
  // Not always free: the price depends on the doctor's record.
  'open-free-followup-modal': followUp,
  'open-free-clarification-modal': { ...followUp, isFreeClarification: true },
  'open-video-meeting-modal': { ...question, isVideoMeeting: true },
  'open-video-meeting-modal-followup': { ...followUp, isVideoMeeting: true },
};
