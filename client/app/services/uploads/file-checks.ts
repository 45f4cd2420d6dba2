import { inject } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { AnalyticsService } from '@app/services/analytics.service';
import { fileKind } from '@model/rules/file-types';
import { MAX_ATTACHMENT_SIZE_MB } from '@model/tables/question-kinds';

export const MEGABYTE = 1024 * 1024;

export interface AcceptedFiles {
  isAccepted(file: File): boolean;
  /** The accepted types as shown in the warning, such as "imagini de tipul PNG sau JPEG". */
  supported: string;
  /** Start of the warning about a wrong type. The default is "Ați atașat un fișier de tipul". */
  refusal?: string;
  /** True to show the full type in the warning, such as "image/gif" instead of "GIF". */
  namesWholeType?: boolean;
  /** The size limit in bytes, by default `MAX_ATTACHMENT_SIZE_MB` megabytes. */
  largest?: number;
  /** The size limit as shown in the warning, such as "2GB". */
  largestName?: string;
  tooLarge?: string;
  tooLargeTitle?: string;
  /** The name of these files in analytics. Without a name, refused files aren't reported. */
  kind?: string;
}

export const hasType =
  (...types: string[]) =>
  ({ type }: File): boolean =>
    // Some phones use the wrong name "image/jpg".
    types.includes(type === 'image/jpg' ? 'image/jpeg' : type);

const TOAST = { timeOut: 8000 };

const isDrawnEverywhere = hasType('image/png', 'image/jpeg', 'image/gif', 'image/webp');

type Fault = 'damaged' | 'locked' | 'unplayable';

/** Phones may record videos in formats that browsers can't play. */
const canBePlayed = (address: string): Promise<boolean> =>
  new Promise((resolve) => {
    const video = Object.assign(document.createElement('video'), { preload: 'metadata', src: address });
    video.onloadedmetadata = () => resolve(video.videoWidth > 0);
    video.onerror = () => resolve(false);
    // A video that loads slowly may still be playable.
    setTimeout(() => resolve(true), 3000);
  });

async function faultOf(file: File): Promise<Fault | undefined> {
  if (!file.size) return 'damaged';
  if (file.type === 'application/pdf') {
    // If the PDF reader can't be loaded, accept the document.
    const reader = await import('@app/kit/pdf/read-pdf').catch(() => undefined);
    return reader?.pdfFault(file);
  }
  const isVideo = fileKind(file.type) === 'video';
  if (!isVideo && !isDrawnEverywhere(file)) return undefined;
  const address = URL.createObjectURL(file);
  try {
    if (isVideo) return (await canBePlayed(address)) ? undefined : 'unplayable';
    return await new Promise((resolve) => {
      const picture = new Image();
      picture.onload = () => resolve(undefined);
      picture.onerror = () => resolve('damaged');
      picture.src = address;
    });
  } finally {
    URL.revokeObjectURL(address);
  }
}

const faults: Record<Fault, [title: string, text: string]> = {
  damaged: [
    'Fișierul nu poate fi citit!',
    'Fișierul pare gol sau deteriorat. Verifică dacă este cel potrivit.',
  ],
  locked: [
    'Documentul este protejat cu parolă!',
    'Cine îl primește nu îl poate deschide. Salvează-l fără parolă sau trimite poze ale paginilor.',
  ],
  unplayable: [
    'Videoclipul nu poate fi redat în acest browser.',
    'Se poate să nu îl vadă nici cine îl primește. Dacă poți, filmează din nou cu formatul „Cel mai compatibil”.',
  ],
};

/**
 * Creates a function that shows a warning and returns false if a file has a wrong type or is too large. Files that
 * can't be opened are accepted with a warning. Files of `limit` bytes or more are accepted without this check.
 */
export function fileCheck(): (file: File, accepted: AcceptedFiles, limit?: number) => boolean {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const analytics = inject(AnalyticsService);

  const warnOfFault = async (file: File) => {
    const fault = await faultOf(file);
    if (!fault) return;
    const [title, text] = faults[fault];
    toasts.warning(translate.instant(text), translate.instant(title), { timeOut: 0 });
  };

  return (file, accepted, limit = Infinity) => {
    const { isAccepted, supported, refusal, namesWholeType, largest, largestName, kind } = accepted;
    if (!isAccepted(file)) {
      const type = file.type.split('/').at(-1)!.toUpperCase();
      if (kind) analytics.segmentTrack('File Type Warning', { type, supported });
      const text = [
        translate.instant(refusal ?? 'Ați atașat un fișier de tipul'),
        namesWholeType ? file.type : type,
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
      const { tooLarge, tooLargeTitle } = accepted;
      if (kind) analytics.segmentTrack('File Size Warning', { type: kind });
      if (tooLarge) toasts.error(translate.instant(tooLarge), undefined, TOAST);
      else if (tooLargeTitle) toasts.warning(`Ați atașat un fișier de ${file.size}`, tooLargeTitle, TOAST);
      else {
        const text = translate.instant('Ați atașat un fișier mai mare de limita maximă de');
        toasts.warning(
          `${text} ${largestName ?? `${MAX_ATTACHMENT_SIZE_MB}MB`}.`,
          `${translate.instant('Fișierul atașat este prea mare')}!`,
          TOAST,
        );
      }
      return false;
    }
    if (file.size < limit) void warnOfFault(file);
    return true;
  };
}
