/*
 * Uploads, clears and labels the documents of a doctor, who is the caller unless an id is given.
 * Each change passes a function to changeDocument that turns the current document into the new
 * one, so rules that depend on the stored document are checked inside that function.
 */
import type { DoctorDocumentsMethods } from '../../model/contract/doctor-documents';
import { Handlers, isAdmin, notAllowed, requireUser } from '../ddp/handlers';
import { MEGABYTE } from '../ddp/shapes';
import { requireDoctorProfile } from '../doctors/doctor-profile';
import { changeDocument, checkContractType, documentFolder, settingsOf } from '../doctors/documents';
import { storeSentFile } from '../doctors/sent-files';

const MAX_DOCUMENT_BYTES = 15 * MEGABYTE;

export const doctorDocumentsMethods = {
  uploadDoctorDocument(call, key, sent, userId) {
    const doctorId = userId ?? requireUser(call)._id;
    // This check and the contract type check come before storeSentFile, so a call that they refuse
    // stores no file.
    requireDoctorProfile(call, doctorId);
    const { contractTypeOptions } = settingsOf(key);
    // Administrators may upload a contract without its type, and add the type later.
    const isByStaff = isAdmin(call);
    if (!isByStaff || sent.contractType) checkContractType(key, sent.contractType);
    const fileId = storeSentFile(call.files, documentFolder(doctorId), sent, MAX_DOCUMENT_BYTES);
    // A new file loses the former verification and expiry date. It starts as verified only if an
    // administrator sends it so and this kind of document has contract types.
    changeDocument(call, doctorId, key, (current) => ({
      ...current,
      type: sent.type,
      fileId,
      verified: isByStaff && !!contractTypeOptions && sent.verified === true,
      expiryDate: undefined,
      ...(contractTypeOptions && { contractType: sent.contractType }),
    }));
  },
  deleteDoctorDocument(call, key, userId) {
    const doctorId = userId ?? requireUser(call)._id;
    changeDocument(call, doctorId, key, (current) => {
      if (current.verified && !isAdmin(call)) throw notAllowed();
      // The entry stays and keeps its other fields, such as the contract type.
      return { ...current, type: undefined, fileId: undefined, verified: false, expiryDate: undefined };
    });
  },
  updateDocumentContractType(call, key, contractType, doctorId) {
    checkContractType(key, contractType);
    changeDocument(call, doctorId, key, (current) => {
      // Only administrators can change the type of a contract that has already been uploaded.
      if (current.fileId && !isAdmin(call)) throw notAllowed();
      return { ...current, contractType };
    });
  },
} satisfies Handlers<DoctorDocumentsMethods>;
