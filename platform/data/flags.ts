/*
 * Looks a flag up by its label; without a record it is off.
 */
import type { FlagType } from '../../model/tables/feature-flags';
import type { Tables } from './data';

export const isFlagOn = ({ flags }: Pick<Tables, 'flags'>, { label }: FlagType): boolean =>
  !!flags.findOne((flag) => flag.label === label)?.active;
