import { OPERATOR } from '../../model/deployment';
import type { DoctorDocumentSetting } from '../../model/tables/documents';
import { sheet } from './sheet';

const ROOM = '.'.repeat(80);

/** A contract for a doctor to print, fill in and sign. */
export const blankContract = ({ displayName, contractTypeOptions = [] }: DoctorDocumentSetting): Buffer =>
  sheet(displayName, displayName, [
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
  ]);
