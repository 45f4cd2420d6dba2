import { COUNTIES, DEFAULT_COUNTRY, DEFAULT_COUNTY_CODE } from '../tables/locations';
import { withoutDiacritics } from './diacritics';

/** Converts a name to upper case without diacritics, as in the location tables. */
export const normalizeLocation = (name: string): string => withoutDiacritics(name).toUpperCase();

export const isValidCounty = (county = ''): boolean => normalizeLocation(county) in COUNTIES;

export const getCountyCodeFromCounty = (county = ''): string =>
  COUNTIES[normalizeLocation(county)] ?? DEFAULT_COUNTY_CODE;

export const buildAddressFromCity = (city: string): string => `${city}, ${DEFAULT_COUNTRY}`;
