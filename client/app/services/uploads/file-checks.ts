import { inject } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { AnalyticsService } from '@app/services/analytics.service';
import { MAX_ATTACHMENT_SIZE_MB } from '@model/tables/question-kinds';

export const MEGABYTE = 1024 * 1024;

/** What a file chooser takes. */
export interface AcceptedFiles {
  isAccepted(file: File): boolean;
  /** Names the accepted kinds in the warning, as "imagini de tipul PNG sau JPEG". */
  supported: string;
  /** In bytes; 20 MB where nothing is said. */
  largest?: number;
  /** The largest size, as the warning names it. */
  largestName?: string;
  /** What is said of a larger one, in place of the usual warning. */
  tooLarge?: string;
  /** What is chosen here, for the statistics. */
  kind: string;
}

export const hasType =
  (...types: string[]) =>
  ({ type }: File): boolean =>
    types.includes(type);

const TOAST = { timeOut: 8000 };

/** Yields the check that every chosen file goes through first: it warns of a wrong type or size, and tells whether the file may go up. */
export function fileCheck(): (file: File, accepted: AcceptedFiles) => boolean {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const analytics = inject(AnalyticsService);

  return (file, { isAccepted, supported, largest, largestName, tooLarge, kind }) => {
    if (!isAccepted(file)) {
      const type = file.type.split('/').at(-1)!.toUpperCase();
      analytics.segmentTrack('File Type Warning', { type, supported });
      const text = [
        translate.instant('Ați atașat un fișier de tipul'),
        type,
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
    if (file.size > (largest ?? MAX_ATTACHMENT_SIZE_MB * MEGABYTE)) {
      analytics.segmentTrack('File Size Warning', { type: kind });
      if (tooLarge) {
        toasts.error(translate.instant(tooLarge), undefined, TOAST);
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
    return true;
  };
}
