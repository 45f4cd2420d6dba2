/*
 * Describes the documents a doctor can have: their names, the legal forms they allow and whether
 * they carry an IBAN. The table is written once, as the private `settings`. There, `satisfies`
 * checks the entries without widening the keys, so `DoctorDocumentKey` is the exact list of them.
 * The exported `DoctorDocumentsSettings` is the same object under a wider type, which lets code
 * read an optional field such as `autogenerate` from any entry.
 */
import { ContractType } from './contracts';

export interface DoctorDocumentSetting {
  displayName: string;
  displayNameShort: string;
  /** The document's display names if the doctor is a psychologist, pharmacist or veterinarian. */
  displayNamePsych?: string;
  displayNamePharma?: string;
  displayNameVet?: string;
  /**
   * Set for the identity card, the permit and the certificate; missing means no.
   */
  isVerificationDoc?: boolean;
  /**
   * The legal forms to choose from for this document. In the table, an entry has both this field
   * and `IBAN`, or neither. `contractV3`, for example, leaves out `PERSOANA_FIZICA`, while
   * `contractV1Vet` offers nothing else.
   */
  contractTypeOptions?: ContractType[];
  /** The placeholder of the IBAN field. Missing if the document has no IBAN. */
  IBAN?: string;
  /**
   * Set only for additional documents to v2 contracts: their termination and the two updates to a
   * later version.
   */
  autogenerate?: boolean;
  /**
   * Set only for the two v3 contracts and the veterinarians' contract, so readers must cope
   * without it.
   */
  downloadFileName?: string;
}

/**
 * Shows the expected form and is no real account number. The entries include it by the shorthand
 * `IBAN`, so this constant must have the same name as the field.
 */
const IBAN = 'ROXXXXXXXXXXXXXXXXXXXXXX';
const { PERSOANA_FIZICA, PFA, PFI, CMI, SRL } = ContractType;

const settings = {
  identityCard: { displayName: 'Carte de identitate', displayNameShort: 'CI', isVerificationDoc: true },
  permit: {
    displayName: 'Aviz/atestat de liberă practică',
    displayNameShort: 'Avz.',
    isVerificationDoc: true,
  },
  certificate: {
    displayName: 'Certificat de membru în Colegiul Medicilor',
    displayNameShort: 'Cert.',
    displayNamePsych: 'Certificat de înregistrare în Colegiul Psihologilor',
    displayNamePharma: 'Certificat de înregistrare în ColegiulFarmaciștilor',
    displayNameVet: 'Carte de identitate a medicului veterinar',
    isVerificationDoc: true,
  },
  contract: {
    displayName: 'Contract de colaborare v1',
    displayNameShort: 'Ctr. v1',
    contractTypeOptions: [PERSOANA_FIZICA, PFA, PFI, CMI, SRL],
    IBAN,
  },
  additionalDocumentForContract: {
    displayName: 'Act adițional reziliere contract v1',
    displayNameShort: 'Act ad. rez. v1',
  },
  contractV2: {
    displayName: 'Contract de colaborare v2',
    displayNameShort: 'Ctr. v2',
    contractTypeOptions: [PERSOANA_FIZICA, PFA, PFI, CMI, SRL],
    IBAN,
  },
  additionalDocumentForContractV2: {
    displayName: 'Act adițional reziliere contract v2',
    displayNameShort: 'Act ad. rez. v2',
    autogenerate: true,
  },
  // The missing "t" in this key is a typo, but stored records contain it.
  additionalDocumenForContractSwitchV2ToV3: {
    displayName: 'Act adițional actualizare contract v2 => v3',
    displayNameShort: 'Act ad. v2>v3',
    contractTypeOptions: [PFA, PFI, CMI, SRL],
    IBAN,
    autogenerate: true,
  },
  additionalDocumentForContractSwitchV2ToV21Resident: {
    displayName: 'Act adițional actualizare contract rezident v2 => v2.1',
    displayNameShort: 'Act ad. rez. v2>v2.1',
    contractTypeOptions: [PERSOANA_FIZICA],
    IBAN,
    autogenerate: true,
  },
  contractV3: {
    displayName: 'Contract de colaborare v3',
    displayNameShort: 'Ctr. v3',
    contractTypeOptions: [PFA, PFI, CMI, SRL],
    IBAN,
    downloadFileName: 'contract-de-colaborare-v3.pdf',
  },
  additionalDocumentForContractV3: {
    displayName: 'Act adițional reziliere contract v3',
    displayNameShort: 'Act ad. rez. v3',
  },
  contractV3Psych: {
    displayName: 'Contract de colaborare v3 psiholog',
    displayNameShort: 'Ctr. v3 psih.',
    contractTypeOptions: [PFA, PFI, CMI, SRL],
    IBAN,
    downloadFileName: 'contract-de-colaborare-v3-psiholog.pdf',
  },
  contractV1Vet: {
    displayName: 'Contract de colaborare v1 veterinar',
    displayNameShort: 'Ctr. v1 vet.',
    contractTypeOptions: [PERSOANA_FIZICA],
    IBAN,
    downloadFileName: 'contract-de-colaborare-v1-veterinar.pdf',
  },
  fiscalRegistrationCertificate: {
    displayName: 'Certificat de înregistrare fiscală',
    displayNameShort: 'CIF',
  },
} satisfies Record<string, DoctorDocumentSetting>;

/**
 * Derived from the table, so a new entry extends the type by itself. Since profiles use the same
 * keys, renaming one would separate stored documents from their settings.
 */
export type DoctorDocumentKey = keyof typeof settings;

/** In display order. The `documents` in a doctor's profile have the same keys. */
export const DoctorDocumentsSettings: Record<DoctorDocumentKey, DoctorDocumentSetting> = settings;
