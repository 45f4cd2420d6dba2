import { OPERATOR } from '../../model/deployment';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import { doctorName } from '../../model/rules/doctor-title';
import { activeContract } from '../../model/rules/withdrawals';
import {
  DoctorDocumentKey,
  DoctorDocumentSetting,
  DoctorDocumentsSettings,
} from '../../model/tables/documents';
import { sheetsAsPdf } from './sheet';

/** An act that changes or ends a doctor's contract, with what is known of both sides. */
export function prefilledAct(
  { displayName }: DoctorDocumentSetting,
  profile: DoctorProfile,
  date: Date,
): Buffer {
  const { category, contract, activeContractDocument } = profile;
  const { name, cuiCif } = contract?.legalPerson ?? {};
  const current = activeContract(profile);
  const contractKind = DoctorDocumentsSettings[activeContractDocument as DoctorDocumentKey]?.displayName;
  const lines = [
    ['Între', OPERATOR.name],
    ['', OPERATOR.address],
    ['CUI', OPERATOR.taxId],
    [''],
    ['și', doctorName(profile)],
    ['Specializarea', category],
    ['Forma juridică', current?.contractType],
    ['Denumirea', name ?? current?.legalEntityName],
    ['CUI/CIF', cuiCif ?? undefined],
    ['IBAN', current?.IBAN],
    [''],
    ['La contractul', [contractKind, contract?.contractDate].filter(Boolean).join(', ')],
    ['Data', date.toLocaleDateString('ro-RO')],
    ['Semnătura', '.'.repeat(80)],
  ] as const;
  return sheetsAsPdf(displayName, [{ heading: displayName, lines }]);
}
