import type { DoctorDocumentsMethods } from '../../model/contract/doctor-documents';
import { PlatformError } from '../../model/ddp/messages';
import { Handlers, isAdmin, notAllowed, requireUser } from '../ddp/handlers';
import { MEGABYTE } from '../ddp/shapes';
import { requireDoctorProfile } from '../doctors/doctor-profile';
import { changeDocument, checkContractType, documentFolder, settingsOf } from '../doctors/documents';
import { storeSentFile } from '../doctors/sent-files';
import { tellUser } from '../notifications/notify';

const LARGEST_DOCUMENT = 15 * MEGABYTE;

export const doctorDocumentsMethods = {
  uploadDoctorDocument(call, key, sent, userId) {
    const doctorId = userId ?? requireUser(call)._id;
    requireDoctorProfile(call, doctorId);
    const { contractTypeOptions } = settingsOf(key);
    // Administrators may choose the form later, and have seen the contract that they send.
    const isByStaff = isAdmin(call);
    if (!isByStaff || sent.contractType) checkContractType(key, sent.contractType);
    const fileId = storeSentFile(call.files, documentFolder(doctorId), sent, LARGEST_DOCUMENT);
    changeDocument(call, doctorId, key, (current) => ({
      ...current,
      type: sent.type,
      fileId,
      verified: isByStaff && !!contractTypeOptions && sent.verified === true,
      expiryDate: undefined,
      ...(contractTypeOptions && { contractType: sent.contractType }),
    }));
  },
  deleteDoctorDocument(call, key, userId, isRefused) {
    const doctorId = userId ?? requireUser(call)._id;
    const { displayName } = settingsOf(key);
    changeDocument(call, doctorId, key, (current) => {
      if (current.verified && !isAdmin(call)) throw notAllowed();
      if (isRefused && !current.fileId) throw new PlatformError(400, 'Documentul lipsește');
      return { ...current, type: undefined, fileId: undefined, verified: false, expiryDate: undefined };
    });
    if (isRefused && isAdmin(call)) {
      tellUser(call, call.users.get(doctorId), 'documentRefused', { document: displayName });
    }
  },
  updateDocumentContractType(call, key, contractType, doctorId) {
    checkContractType(key, contractType);
    changeDocument(call, doctorId, key, (current) => {
      // A contract that is here was signed under its form.
      if (current.fileId && !isAdmin(call)) throw notAllowed();
      return { ...current, contractType };
    });
  },
} satisfies Handlers<DoctorDocumentsMethods>;
