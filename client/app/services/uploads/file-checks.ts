import { inject } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { AnalyticsService } from '@app/services/analytics.service';
import { fileKind } from '@model/rules/file-types';
import { MAX_ATTACHMENT_SIZE_MB } from '@model/tables/question-kinds';

export const MEGABYTE = 1024 * 1024;

/** What a file chooser takes. */
export interface AcceptedFiles {
  isAccepted(file: File): boolean;
  /** Names the accepted kinds in the warning, as "imagini de tipul PNG sau JPEG". */
  supported: string;
  /** How the warning begins where it isn't about a file like any other. */
  refusal?: string;
  /** The warning names the refused type in full, as "image/gif". */
  namesWholeType?: boolean;
  /** In bytes; 20 MB where nothing is said. */
  largest?: number;
  /** The largest size, as the warning names it. */
  largestName?: string;
  /** What is said of a larger one, in place of the usual warning. */
  tooLarge?: string;
  /** Names the limit above a warning that tells the size of the file, in place of the usual one. */
  tooLargeTitle?: string;
  /** What is chosen here, for statistics that count refusals. */
  kind?: string;
}

export const hasType =
  (...types: string[]) =>
  ({ type }: File): boolean =>
    // As some phones name their photographs.
    types.includes(type === 'image/jpg' ? 'image/jpeg' : type);

const TOAST = { timeOut: 8000 };

/** Others than these may be fine all the same. */
const isDrawnEverywhere = hasType('image/png', 'image/jpeg', 'image/gif', 'image/webp');

type Fault = 'damaged' | 'locked' | 'unplayable';

/** Some videos of one's own phone are for other programs. */
const canBePlayed = (address: string): Promise<boolean> =>
  new Promise((resolve) => {
    const video = Object.assign(document.createElement('video'), { preload: 'metadata', src: address });
    video.onloadedmetadata = () => resolve(video.videoWidth > 0);
    video.onerror = () => resolve(false);
    // One that needs longer is no fault of its kind.
    setTimeout(() => resolve(true), 3000);
  });

/** What may keep people from seeing what is in a picture or a document. */
async function faultOf(file: File): Promise<Fault | undefined> {
  if (!file.size) return 'damaged';
  if (file.type === 'application/pdf') {
    // The reader may be out of reach: then the document passes.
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
 * Yields what says whether a chosen file may go up, and tells the user why not. Of one that others may not be able to open
 * the user is warned once it is known: it goes up all the same. One that reaches the limit of its place stays behind.
 */
export function fileCheck(): (file: File, accepted: AcceptedFiles, limit?: number) => boolean {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const analytics = inject(AnalyticsService);

  const warnOfFault = async (file: File) => {
    const fault = await faultOf(file);
    if (!fault) return;
    const [title, text] = faults[fault];
    toasts.warning(translate.instant(text), translate.instant(title), TOAST);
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
