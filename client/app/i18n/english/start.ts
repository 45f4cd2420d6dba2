import { directory } from './directory';
import { frame } from './frame';
import { kit } from './kit';
import { notifications } from './notifications';
import { records } from './records';

/** What the frame and the start page show; the only English that these load. */
export const start: Readonly<Record<string, string>>[] = [directory, frame, kit, notifications, records];
