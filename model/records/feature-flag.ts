/** The state of a feature switch of `FlagTypes`. */
export interface FeatureFlag {
  _id: string;
  name?: string;
  /** What a switch is looked up by. */
  label?: string;
  active?: boolean;
  /** On the video-files switch: the specialties whose questions may carry a video. */
  categories?: string[];
}
