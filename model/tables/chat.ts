/** The ratings for a support chat. Only the label is stored. */
export const ChatFeedbacks = [
  { icon: '😠', label: 'angry' },
  { icon: '😞', label: 'disappointed' },
  { icon: '😐', label: 'neutral' },
  { icon: '🙂', label: 'happy' },
  { icon: '😄', label: 'delighted' },
] as const;
export type ChatFeedback = (typeof ChatFeedbacks)[number]['label'];

/** The type of a message is "text", or the MIME type of the attached file. */
export const MessageType = { TEXT: 'text' } as const;
