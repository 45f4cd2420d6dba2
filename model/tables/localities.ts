import { normalizeLocation } from '../rules/locations';
import { OTHER_LOCALITIES, TOWNS } from './localities-data';

/** All towns. If two towns share a name, the text also contains the county, after a comma. */
export const Cities = Object.keys(TOWNS);

/** The county codes of localities. The keys are normalized with `normalizeLocation`. */
export const CITIES: Partial<Record<string, string>> = Object.fromEntries([
  ...Object.entries(OTHER_LOCALITIES).flatMap(([county, names]) =>
    names.split(',').map((name) => [name.trim(), county]),
  ),
  ...Object.entries(TOWNS).map(([town, county]) => [normalizeLocation(town), county]),
]);
