import { directory } from './directory';
import { frame } from './frame';
import { kit } from './kit';
import { notifications } from './notifications';
import { records } from './records';

/** The texts of the frame and the start page, which load no other dictionaries. */
export const start: Readonly<Record<string, string>>[] = [directory, frame, kit, notifications, records];
