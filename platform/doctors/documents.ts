/*
 * Looks up the rules for doctors' documents and changes a document on a profile. `changeDocument`
 * is the central step: it stores the new version, then brings the stored files and the expiry
 * reminder in line with it.
 */
import { PlatformError } from '../../model/ddp/messages';
import type { DoctorDocument } from '../../model/records/doctor-profile';
import type { ContractType } from '../../model/tables/contracts';
import {
  DoctorDocumentKey,
  DoctorDocumentSetting,
  DoctorDocumentsSettings,
} from '../../model/tables/documents';
import type { RequestContext } from '../ddp/handlers';
import { moveDocumentReminder } from '../scheduled-events/schedule';
import { changeDoctorProfile, requireDoctorProfile } from './doctor-profile';

export const documentFolder = (doctorId: string) => `doctors/${doctorId}/documents`;

export function settingsOf(key: DoctorDocumentKey): DoctorDocumentSetting {
  // Checking own properties also rejects names that every object inherits, such as "constructor".
  if (!Object.hasOwn(DoctorDocumentsSettings, key)) throw new PlatformError(400, 'Document necunoscut');
  return DoctorDocumentsSettings[key];
}

/**
 * A document without options accepts anything. With options, a missing type is refused too, since
 * `undefined` isn't among them.
 */
export function checkContractType(key: DoctorDocumentKey, contractType: ContractType | undefined): void {
  const options = settingsOf(key).contractTypeOptions;
  if (options && !options.includes(contractType!)) throw new PlatformError(400, 'Forma juridică lipsește');
}

/**
 * `changed` must return a new object. If it altered `current` and returned that, the comparisons
 * below would find no difference, and the old file and reminder would stay as they were.
 */
export function changeDocument(
  call: RequestContext,
  doctorId: string,
  key: DoctorDocumentKey,
  changed: (current: DoctorDocument) => DoctorDocument,
): DoctorDocument {
  // Called just for its error, before the key is used to write to the profile.
  settingsOf(key);
  const profile = requireDoctorProfile(call, doctorId);
  const current = profile.documents?.[key] ?? {};
  const next = changed(current);
  const documents = { ...profile.documents, [key]: next };
  changeDoctorProfile(call, doctorId, { documents });
  // Looks at the documents after the change, since another one may share the file. The profile is
  // already stored by then, so it doesn't point to a file that has been removed.
  const isInUse = Object.values(documents).some((document) => document?.fileId === current.fileId);
  if (current.fileId && !isInUse) call.files.remove(`${documentFolder(doctorId)}/${current.fileId}`);
  if (current.expiryDate !== next.expiryDate) moveDocumentReminder(call, doctorId, key, next);
  return next;
}
