import { inject } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import type { SentFile } from '@model/contract/fees';
import { takeChosenFile } from './chosen-file';
import { AcceptedFiles, fileCheck } from './file-checks';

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
 * Creates the function that reads the chosen file and clears the file input. If the file isn't accepted or can't be
 * read, the user gets a message, and the result is undefined.
 */
export function dataFileChoice(
  accepted: AcceptedFiles,
): (chooser: HTMLInputElement) => Promise<DataFile | undefined> {
  const isAccepted = fileCheck();
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);

  return async (chooser) => {
    const file = takeChosenFile(chooser);
    if (!file || !isAccepted(file, accepted)) return undefined;
    try {
      return { name: file.name, type: file.type, src: await readAsDataUrl(file) };
    } catch {
      toasts.error(translate.instant('A apărut o eroare la încărcarea fișierului.'));
      return undefined;
    }
  };
}
