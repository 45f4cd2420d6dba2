/** The legal form under which a doctor works with the platform, as stored and shown. */
export const ContractType = {
  PERSOANA_FIZICA: 'Persoană fizică',
  PFA: 'PFA',
  PFI: 'PFI',
  CMI: 'CMI',
  SRL: 'SRL',
} as const;
export type ContractType = (typeof ContractType)[keyof typeof ContractType];
