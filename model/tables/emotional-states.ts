/**
 * Lists moods, each with an emoji and a Romanian label.
 */
export interface EmotionalState {
  /**
   * The first id is 0, which is falsy, so check for a missing state by comparing with undefined.
   */
  id: number;
  state: string;
}

export const EmotionalStates: EmotionalState[] = [
  { id: 0, state: '🙂 Bine dispus' },
  { id: 1, state: '😐 Normal' },
  { id: 2, state: '😢 Trist' },
  { id: 3, state: '😕 Confuz' },
  { id: 4, state: '😖 Frustrat' },
  { id: 5, state: '😠 Nervos' },
  { id: 6, state: '😟 Îngrijorat' },
  { id: 7, state: '😰 Panicat' },
];
