import type {
  ContractAddress,
  ContractLegalPerson,
  ContractLegalRepresentative,
  DoctorContract,
  DoctorIdentityCard,
} from '@model/records/doctor-profile';

type Stored<T> = T | null | undefined;

/** Every field of a form, with what is stored of it or null. */
const taken = <Name extends string>(names: readonly Name[], stored: object | null | undefined) =>
  Object.fromEntries(
    names.map((name) => [name, (stored as Partial<Record<Name, string>> | null | undefined)?.[name] || null]),
  ) as Record<Name, string | null>;

const addressFields = ['locality', 'street', 'number', 'unit', 'stair', 'floor', 'apartment'] as const;
const personFields = ['lastName', 'firstName', 'serie', 'nr', 'cnp', 'issuedBy'] as const;

export const getAddressValues = (address: Stored<ContractAddress | string>) =>
  taken(addressFields, typeof address === 'string' ? null : address);

export const getIdentityCardValues = (card: Stored<DoctorIdentityCard>) => ({
  ...taken([...personFields, 'validityStart', 'validityEnd'], card),
  address: getAddressValues(card?.address),
});

export const getLegalPersonValues = (person: Stored<ContractLegalPerson>) => ({
  ...taken(['position', 'name', 'onrc', 'cuiCif', 'iban', 'bank'], person),
  address: getAddressValues(person?.address),
});

/** Older records have one name, the surname first, and other names for the identity card's series and number. */
export function getLegalRepresentativeValues(person: Stored<ContractLegalRepresentative>) {
  const { name, ciSeries, ciNumber } = person ?? {};
  const [lastName, ...firstNames] = name?.split(' ') ?? [];
  const values = taken(['position', ...personFields], person);
  return {
    ...values,
    ...(name && { lastName: lastName!, firstName: firstNames.join(' ') }),
    serie: ciSeries || values.serie,
    nr: ciNumber || values.nr,
    address: getAddressValues(person?.address),
  };
}

/** What a doctor's contract says, as the form shows it. */
export const getContractValues = (contract: Stored<DoctorContract>) => ({
  ...taken(['contractDate', 'doctorSpeciality'], contract),
  legalPerson: getLegalPersonValues(contract?.legalPerson),
  legalRepresentative: getLegalRepresentativeValues(contract?.legalRepresentative),
});
