/*
 * Reduces a user to the few profile fields shown in a preview.
 */
import type { UserPreview } from '../../model/contract/conversations';
import type { User } from '../../model/records/user';
import { pick } from '../../model/rules/pick';

/**
 * The default lets callers pass the result of a failed lookup; without an id or a doctor profile
 * there is no preview.
 */
export function previewOf({ _id, doctorProfile }: Partial<User> = {}): UserPreview | undefined {
  if (!_id || !doctorProfile) return undefined;
  const shown = ['prefix', 'firstName', 'lastName', 'profilePicture', 'category', 'titleCategory'] as const;
  return { _id, doctorProfile: pick(doctorProfile, shown) };
}
