/** The kind of question that the patient is about to write. */
export interface WizardEntry {
  isFollowUp: boolean;
  /** True for a reply to a doctor who has requested more details. */
  isFreeClarification: boolean;
  isVideoMeeting: boolean;
}

const question: WizardEntry = { isFollowUp: false, isFreeClarification: false, isVideoMeeting: false };
const followUp: WizardEntry = { ...question, isFollowUp: true };

/** Keys: the `state` in the URL when the wizard opens. Later, the URL has the name of the current step. */
export const wizardEntries: Partial<Record<string, WizardEntry>> = {
  'open-modal': question,
  'open-followup-modal': followUp,
  // The price depends on the doctor's record, not on this state.
  'open-free-followup-modal': followUp,
  'open-free-clarification-modal': { ...followUp, isFreeClarification: true },
  'open-video-meeting-modal': { ...question, isVideoMeeting: true },
  'open-video-meeting-modal-followup': { ...followUp, isVideoMeeting: true },
};
