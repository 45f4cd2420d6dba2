/** A profile picture: a data URL, an absolute URL, or a path that starts with "/profile-picture/". */
export type PictureReference = string;
