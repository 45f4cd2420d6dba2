import { COUNTIES, DEFAULT_COUNTRY, DEFAULT_COUNTY_CODE } from '../tables/locations';
import { withoutDiacritics } from './diacritics';

/** The form in which the location tables hold names. Blanks and hyphens stay as they are. */
export const normalizeLocation = (name: string): string => withoutDiacritics(name).toUpperCase();

export const isValidCounty = (county = ''): boolean => normalizeLocation(county) in COUNTIES;

export const getCountyCodeFromCounty = (county = ''): string =>
  COUNTIES[normalizeLocation(county)] ?? DEFAULT_COUNTY_CODE;

/** The address line of an invoice, with the city as it is stored. */
export const buildAddressFromCity = (city: string): string => `${city}, ${DEFAULT_COUNTRY}`;
