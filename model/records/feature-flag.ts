export interface FeatureFlag {
  _id: string;
  name?: string;
  label?: string;
  active?: boolean;
  /** Only for the video-files flag: the specialties whose questions may include a video. */
  categories?: string[];
}
