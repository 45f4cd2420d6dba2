import { inject } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import type { SentFile } from '@model/contract/fees';
import { AcceptedFiles, fileCheck } from './file-checks';

/** A chosen file that goes to the server within a call. */
export interface DataFile extends SentFile {
  name: string;
}

const readAsDataUrl = (file: File): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error!);
    reader.readAsDataURL(file);
  });

/**
 * Yields what takes the file out of a chooser, which may then choose the same one again. Resolves with nothing when the
 * file is refused or can't be read, which the user is told.
 */
export function dataFileChoice(
  accepted: AcceptedFiles,
): (chooser: HTMLInputElement) => Promise<DataFile | undefined> {
  const isAccepted = fileCheck();
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);

  return async (chooser) => {
    const file = chooser.files?.[0];
    chooser.value = '';
    if (!file || !isAccepted(file, accepted)) return undefined;
    try {
      return { name: file.name, type: file.type, src: await readAsDataUrl(file) };
    } catch {
      toasts.error(translate.instant('A apărut o eroare la încărcarea fișierului.'));
      return undefined;
    }
  };
}
