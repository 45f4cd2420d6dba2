/** The ratings of a closed support chat; the chat stores the label. */
export const ChatFeedbacks = [
  { icon: '😠', label: 'angry' },
  { icon: '😞', label: 'disappointed' },
  { icon: '😐', label: 'neutral' },
  { icon: '🙂', label: 'happy' },
  { icon: '😄', label: 'delighted' },
] as const;
export type ChatFeedback = (typeof ChatFeedbacks)[number]['label'];

/** A message that carries a file has the file's MIME type instead. */
export const MessageType = { TEXT: 'text' } as const;
