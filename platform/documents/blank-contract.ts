/*
 * Lays out an empty contract as a PDF, with the operator's details filled in and dots where the
 * doctor writes by hand. Each line is a pair of label and value, and the contract types become
 * boxes to tick, as in "[   ] A   [   ] B".
 */
import { OPERATOR } from '../../model/deployment';
import type { DoctorDocumentSetting } from '../../model/tables/documents';
import { sheetsAsPdf } from './sheet';

const ROOM = '.'.repeat(80);

export function blankContract({ displayName, contractTypeOptions = [] }: DoctorDocumentSetting): Buffer {
  const lines = [
    ['Între', OPERATOR.name],
    ['', OPERATOR.address],
    ['CUI', OPERATOR.taxId],
    [''],
    ['și', ROOM],
    ['Forma juridică', contractTypeOptions.map((type) => `[   ] ${type}`).join('   ')],
    ['Adresa', ROOM],
    ['CUI/CIF', ROOM],
    ['IBAN', ROOM],
    ['Specializarea', ROOM],
    [''],
    ['Data', ROOM],
    ['Semnătura', ROOM],
  ] as const;
  return sheetsAsPdf(displayName, [{ heading: displayName, lines }]);
}
