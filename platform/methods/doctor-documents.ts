import type { DoctorDocumentsMethods } from '../../model/contract/doctor-documents';
import { PlatformError } from '../../model/ddp/messages';
import type { DoctorDocument } from '../../model/records/doctor-profile';
import type { ContractType } from '../../model/tables/contracts';
import { DoctorDocumentKey, DoctorDocumentsSettings } from '../../model/tables/documents';
import { Call, Handlers, isAdmin, notAllowed, requireUser } from '../ddp/handlers';
import { requireDoctorProfile } from '../doctors/doctor-profile';
import { MEGABYTE } from '../ddp/shapes';
import { storeSentFile } from '../doctors/sent-files';

const LARGEST_DOCUMENT = 15 * MEGABYTE;

const folderOf = (doctorId: string) => `doctors/${doctorId}/documents`;

function settingsOf(key: DoctorDocumentKey) {
  if (!Object.hasOwn(DoctorDocumentsSettings, key)) throw new PlatformError(400, 'Document necunoscut');
  return DoctorDocumentsSettings[key];
}

function checkContractType(key: DoctorDocumentKey, contractType: ContractType | undefined): void {
  const options = settingsOf(key).contractTypeOptions;
  if (options && !options.includes(contractType!)) throw new PlatformError(400, 'Forma juridică lipsește');
}

/** Puts another version of the document in place; the file of the former one goes, unless it stays in use. */
function change(
  call: Call,
  doctorId: string,
  key: DoctorDocumentKey,
  changed: (current: DoctorDocument) => DoctorDocument,
): void {
  const profile = requireDoctorProfile(call, doctorId);
  const current = profile.documents?.[key] ?? {};
  const next = changed(current);
  const documents = { ...profile.documents, [key]: next };
  call.users.update(doctorId, { doctorProfile: { ...profile, documents } });
  const isInUse = Object.values(documents).some((document) => document?.fileId === current.fileId);
  if (current.fileId && !isInUse) call.files.remove(`${folderOf(doctorId)}/${current.fileId}`);
}

export const doctorDocumentsMethods: Handlers<DoctorDocumentsMethods> = {
  uploadDoctorDocument(call, key, sent, doctorId = requireUser(call)._id) {
    requireDoctorProfile(call, doctorId);
    const { contractTypeOptions } = settingsOf(key);
    checkContractType(key, sent.contractType);
    const fileId = storeSentFile(call.files, folderOf(doctorId), sent, LARGEST_DOCUMENT);
    change(call, doctorId, key, (current) => ({
      ...current,
      type: sent.type,
      fileId,
      verified: false,
      expiryDate: undefined,
      ...(contractTypeOptions && { contractType: sent.contractType }),
    }));
  },
  deleteDoctorDocument(call, key, doctorId = requireUser(call)._id) {
    settingsOf(key);
    change(call, doctorId, key, (current) => {
      if (current.verified && !isAdmin(call)) throw notAllowed();
      return { ...current, type: undefined, fileId: undefined, verified: false, expiryDate: undefined };
    });
  },
  updateDocumentContractType(call, key, contractType, doctorId) {
    checkContractType(key, contractType);
    change(call, doctorId, key, (current) => {
      // A contract that is here was signed under its form.
      if (current.fileId && !isAdmin(call)) throw notAllowed();
      return { ...current, contractType };
    });
  },
};
