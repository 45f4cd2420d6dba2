/**
 * A picture as profiles store it: an image's data address, an absolute address, or a site path
 * beginning "/profile-picture/".
 */
export type PictureReference = string;
