/*
 * Fills the file storage for the demo: sample files are read from disk once, and the same samples
 * in memory are then stored under the keys of questions and doctors. Contracts come last and are
 * generated rather than read.
 */
import { readdir, readFile } from 'node:fs/promises';
import { extname } from 'node:path';
import type { Question } from '../../model/records/question';
import { DoctorDocumentsSettings } from '../../model/tables/documents';
import { blankContract } from '../documents/blank-contract';
import type { FileStorage, StoredFile } from '../http/file-storage';
import { attachmentsOf } from '../questions/attachments';
import { cardiologist, doctorId } from './demo-values';

/**
 * The trailing slash matters: without it, `new URL(name, folder)` would replace `files` instead of
 * looking inside it.
 */
const folder = new URL('files/', import.meta.url);
/**
 * `extname` keeps the dot and the letter case, so a sample's extension has to match a key exactly.
 */
const types: Record<string, string> = {
  '.png': 'image/png',
  '.pdf': 'application/pdf',
  '.webm': 'video/webm',
  '.zip': 'application/zip',
};

const doctorsWithPapers = [cardiologist, doctorId('Dermatovenerologie'), doctorId('Obstetrică-Ginecologie')];

export async function storeAttachments(storage: FileStorage, questions: Question[]): Promise<void> {
  const samples = new Map<string, StoredFile>();
  for (const name of await readdir(folder)) {
    samples.set(name, { type: types[extname(name)]!, bytes: await readFile(new URL(name, folder)) });
  }
  for (const question of questions) {
    // Skip second opinions: the original question has the patient's files.
    if (question.type?.duplicateQuestionId) continue;
    for (const name of attachmentsOf(question)) {
      // An attachment name must be the name of a file in `files/`, since the lookup has no
      // fallback.
      storage.put(`questions/${question._id}/${name}`, samples.get(name)!);
    }
  }
  const document = samples.get('document.pdf')!;
  for (const doctor of doctorsWithPapers) {
    for (const kind of ['documents', 'invoices']) {
      storage.put(`doctors/${doctor}/${kind}/document.pdf`, document);
    }
  }
  for (const contract of Object.values(DoctorDocumentsSettings)) {
    const key = `documents/${contract.downloadFileName}`;
    // Contracts without a download name get no file.
    if (contract.downloadFileName)
      storage.put(key, { type: 'application/pdf', bytes: blankContract(contract) });
  }
}
