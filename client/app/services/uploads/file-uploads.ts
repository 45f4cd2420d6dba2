import { computed, DestroyRef, effect, inject, Signal, signal, untracked } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { PlatformConnection } from '@app/data/platform-connection';
import type { QuestionFile } from '@model/records/question';
import { newId } from '@model/rules/new-id';
import { AcceptedFiles, fileCheck } from './file-checks';
import { sendFile } from './send-file';
import { multipartUpload } from './multipart-upload';

/** A file on its way to the file storage, or there. It keeps its id from the moment it is chosen. */
export interface Upload {
  /** The last part of its storage key. */
  readonly uuid: string;
  readonly type: string;
  readonly name: string;
  readonly state: 'uploading' | 'stored' | 'failed';
  /** From 0 to 1. */
  readonly progress: number;
}

export interface FileUploads {
  /** The folder in the storage, as "temp/" with the user's id. */
  folder(): string;
  readonly items: Signal<readonly Upload[]>;
  /** What is in the storage, as records refer to it. */
  readonly files: Signal<readonly QuestionFile[]>;
  /** No file has been chosen. */
  readonly isEmpty: Signal<boolean>;
  /** Of the file that was chosen last, in bytes; 0 for those that were here before. */
  readonly size: Signal<number>;
  /** It reached the limit, and wasn't taken. Its owner has to choose another one, or do without any. */
  readonly isTooLarge: Signal<boolean>;
  /** Nothing is on its way, and nothing has failed. */
  readonly areReady: Signal<boolean>;
  /**
   * Sends the file at once, if it can be taken. Resolves with whether it is stored; a failure is told, and the file stays
   * in the list until it is removed or a further try succeeds.
   */
  add(file: File, accepted: AcceptedFiles): Promise<boolean>;
  /** Sends a file again that has failed. */
  retry(uuid: string): void;
  /** Also while it is on its way. */
  remove(uuid: string): void;
  clear(): void;
  /** Puts files in place that are in the storage already: of a draft, or of a record. */
  restore(files: readonly (QuestionFile & { name?: string })[]): void;
  /** Takes out what the storage no longer has. Resolves with whether all is there. */
  removeLost(): Promise<boolean>;
}

export interface UploadPlace {
  folder(): string;
  /** The file's name there, made from a fresh id. */
  nameOf?(id: string, file: File): string;
  /** Follows the name in the storage key alone. */
  keyEnding?: string;
  /** In bytes: a file has to be smaller. */
  limit?: number;
  /** For files that are too large for one request. */
  inParts?: boolean;
}

/** Names a document so that it is known as one by its name too. */
export const pdfEnding = (id: string, { type }: File): string =>
  type === 'application/pdf' ? `${id}.pdf` : id;

/** A list of files that the calling component's user uploads. What is under way when the component goes is given up. */
export function fileUploads(place: UploadPlace): FileUploads {
  const connection = inject(PlatformConnection);
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const isAccepted = fileCheck();
  const items = signal<readonly Upload[]>([]);
  const size = signal(0);
  const isTooLarge = computed(() => size() >= (place.limit ?? Infinity));
  /** The files that aren't in the storage yet. */
  const unsent = new Map<string, File>();
  const running = new Map<string, AbortController>();
  inject(DestroyRef).onDestroy(() => running.forEach((upload) => upload.abort()));

  const keyOf = (uuid: string) => `${place.folder()}/${uuid}${place.keyEnding ?? ''}`;
  const change = (uuid: string, changes: Partial<Upload>) =>
    items.update((all) => all.map((item) => (item.uuid === uuid ? { ...item, ...changes } : item)));
  const remove = (uuid: string) => {
    items.update((all) => all.filter((item) => item.uuid !== uuid));
    unsent.delete(uuid);
    running.get(uuid)?.abort();
  };
  /** Resolves with whether the file is stored. */
  const send = async (uuid: string): Promise<boolean> => {
    const file = unsent.get(uuid);
    if (!file || running.has(uuid)) return false;
    const { type } = file;
    const key = keyOf(uuid);
    const controller = new AbortController();
    running.set(uuid, controller);
    const { signal } = controller;
    const onProgress = (progress: number) => change(uuid, { progress });
    change(uuid, { state: 'uploading', progress: 0 });
    try {
      if (place.inParts) await multipartUpload(connection, key, file, { signal, onProgress });
      else {
        const address = await connection.call('getPresignedUrl', key, type);
        await sendFile(address, file, type, { signal, onProgress });
      }
      if (signal.aborted) return false;
      change(uuid, { state: 'stored', progress: 1 });
      unsent.delete(uuid);
      return true;
    } catch {
      if (signal.aborted) return false;
      change(uuid, { state: 'failed' });
      toasts.error(
        translate.instant('A apărut o eroare la încărcarea fișierului.'),
        `${translate.instant('Eroare la încărcarea fișierului')}!`,
        { timeOut: 8000 },
      );
      return false;
    } finally {
      running.delete(uuid);
    }
  };
  // What a broken line has kept back goes up with the next one.
  effect(() => {
    if (!connection.session()) return;
    const failed = untracked(items).filter(({ state }) => state === 'failed');
    untracked(() => failed.forEach(({ uuid }) => void send(uuid)));
  });

  return {
    folder: place.folder,
    items: items.asReadonly(),
    files: computed(() =>
      items()
        .filter(({ state }) => state === 'stored')
        .map(({ uuid, type }) => ({ uuid, type })),
    ),
    isEmpty: computed(() => !items().length),
    size: size.asReadonly(),
    isTooLarge,
    areReady: computed(() => items().every(({ state }) => state === 'stored')),
    async add(file, accepted) {
      if (!isAccepted(file, accepted, place.limit)) return false;
      size.set(file.size);
      if (isTooLarge()) return false;
      const id = newId();
      const uuid = place.nameOf?.(id, file) ?? id;
      const { type, name } = file;
      items.update((all) => [...all, { uuid, type, name, state: 'uploading', progress: 0 }]);
      unsent.set(uuid, file);
      return send(uuid);
    },
    retry: (uuid) => void send(uuid),
    remove,
    clear() {
      items().forEach(({ uuid }) => remove(uuid));
      size.set(0);
    },
    restore: (files) =>
      items.set(
        files.map(({ uuid, type = '', name = '' }) => ({ uuid, type, name, state: 'stored', progress: 1 })),
      ),
    async removeLost() {
      const stored = untracked(items).filter(({ state }) => state === 'stored');
      const checks = stored.map(async ({ uuid }) => {
        const exists = await connection.call('fileExistsBucket', keyOf(uuid)).catch(() => true);
        if (!exists) remove(uuid);
        return exists;
      });
      return (await Promise.all(checks)).every(Boolean);
    },
  };
}
