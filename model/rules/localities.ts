/*
 * Looks up towns and villages by their normalized name, where an unknown or missing one gets the
 * default county code.
 */
import { CITIES } from '../tables/localities';
import { DEFAULT_COUNTY_CODE } from '../tables/locations';
import { normalizeLocation } from './locations';

export const isValidCity = (city = ''): boolean => normalizeLocation(city) in CITIES;

export const getCountyCodeFromCity = (city = ''): string =>
  CITIES[normalizeLocation(city)] ?? DEFAULT_COUNTY_CODE;
