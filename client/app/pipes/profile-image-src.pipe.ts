/*
 * Turns a picture reference into a URL that a page can load. The checks run in order and the first
 * match decides: Graph addresses that lack the API version, other absolute or data URLs, stored
 * paths, the pictures of pseudo-doctors, and finally `absoluteUrl` for the rest. Only stored paths
 * and pseudo-doctor pictures go through `pictureUrl`, so `format` and `size` have no effect on the
 * others.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { absoluteUrl, AWS_CLOUDFRONT_BASE_URL } from '@model/deployment';
import type { PictureReference } from '@model/records/picture';
import { FacebookApiVersion } from '@model/tables/limits';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '@model/tables/pseudo-doctors';

const GRAPH_HOST = 'graph.facebook.com';
const STORED = '/profile-picture';

const pseudoDoctorPictures = [autoDoctor, interpretMedicalTestDoctor, dynamicDoctor].map(
  ({ doctorProfile }) => doctorProfile.profilePicture,
);

/** Returns a picture's URL on the media server, optionally converted to `format` and cropped to a square. */
export const pictureUrl = (path: string, format?: string, size?: string): string =>
  AWS_CLOUDFRONT_BASE_URL +
  (format ? `/filters:format(${format})` : '') +
  (size ? `/${size}x${size}` : '') +
  path;

export function profileImageSrc<Reference extends PictureReference | null | undefined>(
  reference: Reference,
  format?: string,
  size?: string,
): Reference | string {
  if (!reference) return reference;
  // Must come before the http test, which would return the address without its version.
  if (reference.includes(GRAPH_HOST) && !reference.includes(FacebookApiVersion)) {
    return reference.replace(GRAPH_HOST, `${GRAPH_HOST}/${FacebookApiVersion}`);
  }
  if (/^(data|http)/.test(reference)) return reference;
  if (reference.startsWith(`${STORED}/`)) {
    // Keeps the slash: "/profile-picture/ab-thumb" gives "/ab-thumb", which then becomes
    // "/doctors/ab-thumb".
    const path = reference.slice(STORED.length);
    // Some records omit the folder of thumbnails.
    const lacksFolder = path.endsWith('-thumb') && !path.startsWith('/doctors/');
    return pictureUrl(lacksFolder ? `/doctors${path}` : path, format, size);
  }
  if (pseudoDoctorPictures.includes(reference)) {
    return pictureUrl(reference.replace('assets', '/icons'), format, size);
  }
  return absoluteUrl(reference);
}

@Pipe({ name: 'profileImageSrc' })
export class ProfileImageSrcPipe implements PipeTransform {
  transform = profileImageSrc;
}
