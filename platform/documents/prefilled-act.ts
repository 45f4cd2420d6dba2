/*
 * Fills in an act to a doctor's contract from the profile and renders it as a PDF. The document's
 * settings decide whether the other party is a company or the doctor in person, and the lines are
 * chosen accordingly. Details come from the profile's `contract` and from the active contract
 * document.
 */
import { OPERATOR } from '../../model/deployment';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import { doctorName } from '../../model/rules/doctor-title';
import { homeDay } from '../../model/rules/time-zones';
import { activeContract } from '../../model/rules/withdrawals';
import { ContractType } from '../../model/tables/contracts';
import {
  DoctorDocumentKey,
  DoctorDocumentSetting,
  DoctorDocumentsSettings,
} from '../../model/tables/documents';
import { sheetsAsPdf } from './sheet';

export function prefilledAct(
  { displayName, contractTypeOptions }: DoctorDocumentSetting,
  profile: DoctorProfile,
  date: Date,
): Buffer {
  const { category, contract, activeContractDocument } = profile;
  const { name, cuiCif, iban } = contract?.legalPerson ?? {};
  const current = activeContract(profile);
  // The act is for a company if its settings list contract types and a natural person isn't one of
  // them. Without a list, it is made out to the doctor.
  const isForCompany = !!contractTypeOptions && !contractTypeOptions.includes(ContractType.PERSOANA_FIZICA);
  // Also true if there is no active contract, because `undefined` differs from the type for a
  // natural person.
  const isCompany = current?.contractType !== ContractType.PERSOANA_FIZICA;
  const company = name ?? current?.legalEntityName;
  const contractKind = DoctorDocumentsSettings[activeContractDocument as DoctorDocumentKey]?.displayName;
  // `contractDate` is stored as "YYYY-MM-DD".
  const contractDate = contract?.contractDate?.split('-').reverse().join('.');
  // In an act for a company, the form and IBAN of the active contract are used only if that
  // contract isn't a natural person's, so personal data isn't presented as the company's. A
  // missing company name leaves dots to write on, and a missing contract kind or date is dropped
  // along with its comma.
  const lines = [
    ['Între', OPERATOR.name],
    ['', OPERATOR.address],
    ['CUI', OPERATOR.taxId],
    [''],
    ...(isForCompany
      ? ([
          ['și', company ?? '.'.repeat(80)],
          ...(isCompany ? ([['Forma juridică', current?.contractType]] as const) : []),
          ['CUI/CIF', cuiCif ?? undefined],
          ['IBAN', iban ?? (isCompany ? current?.IBAN : undefined)],
        ] as const)
      : ([
          ['și', doctorName(profile)],
          ['Specializarea', category],
          ['Forma juridică', current?.contractType],
          ['Denumirea', company],
          ['CUI/CIF', cuiCif ?? undefined],
          ['IBAN', current?.IBAN],
        ] as const)),
    [''],
    ['La contractul', [contractKind, contractDate].filter(Boolean).join(', ')],
    ['Data', homeDay(date)],
    ['Semnătura', '.'.repeat(80)],
  ] as const;
  return sheetsAsPdf(displayName, [{ heading: displayName, lines }]);
}
