/** The legal forms under which doctors work. The values are stored and displayed. */
export const ContractType = {
  PERSOANA_FIZICA: 'Persoană fizică',
  PFA: 'PFA',
  PFI: 'PFI',
  CMI: 'CMI',
  SRL: 'SRL',
} as const;
export type ContractType = (typeof ContractType)[keyof typeof ContractType];
