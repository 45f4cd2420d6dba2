/*
 * Turns stored identity cards and contracts into complete sets of form values. The larger
 * functions are put together from the smaller ones, down to `storedValues`, so every field exists
 * even if the record or a part of it is missing. `ContractTab` depends on this, because it derives
 * its controls from the values of an empty record.
 */
import type {
  ContractAddress,
  ContractLegalPerson,
  ContractLegalRepresentative,
  DoctorContract,
  DoctorIdentityCard,
} from '@model/records/doctor-profile';

type Stored<T> = T | null | undefined;

/** Returns the named fields, with null for missing and empty fields. */
const storedValues = <Name extends string>(names: readonly Name[], stored: object | null | undefined) =>
  Object.fromEntries(
    names.map((name) => [name, (stored as Partial<Record<Name, string>> | null | undefined)?.[name] || null]),
  ) as Record<Name, string | null>;

const addressFields = ['locality', 'street', 'number', 'unit', 'stair', 'floor', 'apartment'] as const;
const personFields = ['lastName', 'firstName', 'serie', 'nr', 'cnp', 'issuedBy'] as const;

/**
 * A single text can't be assigned to the separate fields, so they all become null.
 */
export const getAddressValues = (address: Stored<ContractAddress | string>) =>
  storedValues(addressFields, typeof address === 'string' ? null : address);

export const getIdentityCardValues = (card: Stored<DoctorIdentityCard>) => ({
  ...storedValues([...personFields, 'validityStart', 'validityEnd'], card),
  address: getAddressValues(card?.address),
});

export const getLegalPersonValues = (person: Stored<ContractLegalPerson>) => ({
  ...storedValues(['position', 'name', 'onrc', 'cuiCif', 'iban', 'bank'], person),
  address: getAddressValues(person?.address),
});

/** Supports older records with the fields `name` (surname first), `ciSeries` and `ciNumber`. */
export function getLegalRepresentativeValues(person: Stored<ContractLegalRepresentative>) {
  const { name, ciSeries, ciNumber } = person ?? {};
  // 'Pop Ana Maria' gives 'Pop' and ['Ana', 'Maria'], later joined to 'Ana Maria'. If `name` is
  // present and not empty, the result replaces `lastName` and `firstName`.
  const [lastName, ...firstNames] = name?.split(' ') ?? [];
  const values = storedValues(['position', ...personFields], person);
  return {
    ...values,
    ...(name && { lastName: lastName!, firstName: firstNames.join(' ') }),
    serie: ciSeries || values.serie,
    nr: ciNumber || values.nr,
    address: getAddressValues(person?.address),
  };
}

/**
 * Both legal parts are objects even for a null contract, so the form gets nested groups for them.
 */
export const getContractValues = (contract: Stored<DoctorContract>) => ({
  ...storedValues(['contractDate', 'doctorSpeciality'], contract),
  legalPerson: getLegalPersonValues(contract?.legalPerson),
  legalRepresentative: getLegalRepresentativeValues(contract?.legalRepresentative),
});
