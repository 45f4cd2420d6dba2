import { matchesSearch } from '@model/rules/word-search';

/**
 * The `searchFn` of an `ng-select`. The default search would find nothing after a word with a space, which phone
 * keyboards add.
 */
export const matchesOption = (search: string, option: string | { label: string }): boolean =>
  matchesSearch([typeof option === 'string' ? option : option.label], search);
