import { directory } from './directory';
import { frame } from './frame';
import { kit } from './kit';
import { notifications } from './notifications';
import { records } from './records';

/** The texts of the start page, which loads no other dictionaries. */
export const start: Readonly<Record<string, string>>[] = [directory, frame, kit, notifications, records];
