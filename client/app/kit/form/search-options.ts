import { matchesSearch } from '@model/rules/word-search';

/** The search of an `ng-select`. Its own search finds nothing if a phone keyboard adds a space after the word. */
export const searchOptions = (search: string, option: string | { label: string }): boolean =>
  matchesSearch([typeof option === 'string' ? option : option.label], search);
