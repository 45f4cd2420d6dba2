import { normalizeLocation } from '../rules/locations';
import { OTHER_LOCALITIES, TOWNS } from './localities-data';

/** The towns by name; two that share theirs carry their county after a comma. */
export const Cities = Object.keys(TOWNS);

/** The county code of each locality, by name as `normalizeLocation` writes it. */
export const CITIES: Partial<Record<string, string>> = Object.fromEntries([
  ...Object.entries(OTHER_LOCALITIES).flatMap(([county, names]) =>
    names.split(',').map((name) => [name.trim(), county]),
  ),
  ...Object.entries(TOWNS).map(([town, county]) => [normalizeLocation(town), county]),
]);
