/*
 * Lists the tables that make up the English dictionary as long as only the start page needs texts.
 */
import { directory } from './directory';
import { frame } from './frame';
import { kit } from './kit';
import { notifications } from './notifications';
import { records } from './records';

/**
 * `loadDictionary` flattens these tables into one `Map` in this order, so if two of them hold the
 * same key, the later table wins and `records` has the last word. The common type drops the
 * separate keys of each table, which lets tables of different shapes stand in one list. A table
 * added here is loaded along with the first switch to English, even if `loadAll` is never called.
 */
export const start: Readonly<Record<string, string>>[] = [directory, frame, kit, notifications, records];
