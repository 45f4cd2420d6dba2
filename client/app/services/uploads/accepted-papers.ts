/*
 * Defines the accepted types and size limits of uploaded papers, in the form that `fileCheck`
 * takes.
 */
import { AcceptedFiles, hasType, MEGABYTE } from './file-checks';

/**
 * `papers(5)` allows up to 5 * 1024 * 1024 = 5242880 bytes, that size included.
 */
const papers = (megabytes: number, things = 'imaginilor'): AcceptedFiles => ({
  isAccepted: hasType('image/png', 'image/jpeg', 'application/pdf'),
  supported: 'fișiere de tipul PNG, JPEG sau PDF',
  largest: megabytes * MEGABYTE,
  tooLargeTitle: `Mărimea ${things} nu trebuie să depășească ${megabytes}MB!`,
});

export const acceptedInvoices = papers(5);
export const acceptedDocuments = papers(15, 'fișierelor');
export const acceptedFromStaff = papers(5);
