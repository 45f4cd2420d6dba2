import { AcceptedFiles, hasType, MEGABYTE } from './file-checks';

const papers = (megabytes: number, kind: string, things = 'imaginilor'): AcceptedFiles => ({
  isAccepted: hasType('image/png', 'image/jpeg', 'application/pdf'),
  supported: 'fișiere de tipul PNG, JPEG sau PDF',
  largest: megabytes * MEGABYTE,
  tooLargeTitle: `Mărimea ${things} nu trebuie să depășească ${megabytes}MB!`,
  kind,
});

export const acceptedInvoices = papers(5, 'invoice');
export const acceptedDocuments = papers(15, 'doctor document', 'fișierelor');
/** What an administrator puts in a doctor's file. */
export const acceptedFromStaff = papers(5, 'doctor document');
