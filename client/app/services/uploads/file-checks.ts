import { inject } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { AnalyticsService } from '@app/services/analytics.service';
import { endingOf } from '@model/rules/file-types';
import { MAX_ATTACHMENT_SIZE_MB } from '@model/tables/question-kinds';

export const MEGABYTE = 1024 * 1024;

/** What a file chooser takes. */
export interface AcceptedFiles {
  isAccepted(file: File): boolean;
  /** Names the accepted kinds in the warning, as "imagini de tipul PNG sau JPEG". */
  supported: string;
  /** How the warning begins where it isn't about a file like any other. */
  refusal?: string;
  /** In bytes; just below 20 MB where nothing is said. */
  largest?: number;
  /** The largest size, as the warning names it. */
  largestName?: string;
  /** What is said of a larger one, in place of the usual warning. */
  tooLarge?: string;
  /** Names the limit above a warning that tells the size of the file, in place of the usual one. */
  tooLargeTitle?: string;
  /** What is chosen here, for the statistics. */
  kind: string;
}

export const hasType =
  (...types: string[]) =>
  ({ type }: File): boolean =>
    types.includes(type);

const TOAST = { timeOut: 8000 };

/** Others than these may be fine all the same. */
const isDrawnEverywhere = hasType('image/png', 'image/jpeg', 'image/gif', 'image/webp');

/** There is something in the file, and in a picture something to see, whatever its name says. */
async function isReadable(file: File): Promise<boolean> {
  if (!file.size || !isDrawnEverywhere(file)) return file.size > 0;
  const address = URL.createObjectURL(file);
  try {
    return await new Promise((resolve) => {
      const picture = new Image();
      picture.onload = () => resolve(true);
      picture.onerror = () => resolve(false);
      picture.src = address;
    });
  } finally {
    URL.revokeObjectURL(address);
  }
}

/** Yields the check that every chosen file goes through first: it tells whether the file may go up, and warns if not. */
export function fileCheck(): (file: File, accepted: AcceptedFiles) => Promise<boolean> {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const analytics = inject(AnalyticsService);

  return async (file, accepted) => {
    const { isAccepted, supported, refusal, largest, largestName, tooLarge, tooLargeTitle, kind } = accepted;
    if (!isAccepted(file)) {
      const type = file.type.split('/').at(-1)!.toUpperCase();
      analytics.segmentTrack('File Type Warning', { type, supported });
      const text = [
        translate.instant(refusal ?? 'Ați atașat un fișier de tipul'),
        (endingOf(file) ?? type).toUpperCase(),
        translate.instant('dar momentan suportăm doar'),
        translate.instant(supported),
      ];
      toasts.warning(
        `${text.join(' ')}.`,
        translate.instant('Tipul fișierului atașat nu este suportat!'),
        TOAST,
      );
      return false;
    }
    if (file.size > (largest ?? MAX_ATTACHMENT_SIZE_MB * MEGABYTE - 1)) {
      analytics.segmentTrack('File Size Warning', { type: kind });
      if (tooLarge) {
        toasts.error(translate.instant(tooLarge), undefined, TOAST);
        return false;
      }
      if (tooLargeTitle) {
        toasts.warning(`Ați atașat un fișier de ${file.size}`, tooLargeTitle, TOAST);
        return false;
      }
      const text = translate.instant('Ați atașat un fișier mai mare de limita maximă de');
      toasts.warning(
        `${text} ${largestName ?? `${MAX_ATTACHMENT_SIZE_MB}MB`}.`,
        `${translate.instant('Fișierul atașat este prea mare')}!`,
        TOAST,
      );
      return false;
    }
    if (await isReadable(file)) return true;
    toasts.warning(
      translate.instant('Fișierul este gol sau deteriorat. Te rugăm să alegi altul.'),
      translate.instant('Fișierul nu poate fi citit!'),
      TOAST,
    );
    return false;
  };
}
