/** The URL of a profile picture: a data URL, an absolute URL or a path. */
export type PictureReference = string;
