import { computed, DestroyRef, effect, inject, Signal, signal, untracked } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { PlatformConnection } from '@app/data/platform-connection';
import type { QuestionFile } from '@model/records/question';
import { newId } from '@model/rules/new-id';
import { AcceptedFiles, fileCheck } from './file-checks';
import { sendFile } from './send-file';
import { multipartUpload } from './multipart-upload';

export interface Upload {
  /** The file's name in the storage, without `keyEnding`. */
  readonly uuid: string;
  readonly type: string;
  readonly name: string;
  readonly state: 'uploading' | 'stored' | 'failed';
  /** From 0 to 1. */
  readonly progress: number;
}

export interface FileUploads {
  /** The storage folder, such as "temp/<user id>". */
  folder(): string;
  readonly items: Signal<readonly Upload[]>;
  readonly files: Signal<readonly QuestionFile[]>;
  readonly isEmpty: Signal<boolean>;
  /** The size of the last added file in bytes, or 0. */
  readonly size: Signal<number>;
  /** True if the last added file reached the size limit and wasn't uploaded. */
  readonly isTooLarge: Signal<boolean>;
  readonly areReady: Signal<boolean>;
  /** Uploads the file. Resolves with true once the file is stored, and with false if it is refused or fails. */
  add(file: File, accepted: AcceptedFiles): Promise<boolean>;
  retry(uuid: string): void;
  remove(uuid: string): void;
  clear(): void;
  /** Replaces the list with files that are already stored, from a draft or a record. */
  restore(files: readonly (QuestionFile & { name?: string })[]): void;
  /**
   * Resolves with the `uuid` of each stored file that the server can't find. If a check fails, `onError` decides whether
   * the file exists. Without `onError`, the promise rejects.
   */
  findLost(onError?: (error: unknown) => boolean): Promise<string[]>;
}

export interface UploadPlace {
  folder(): string;
  /** Returns the file's name in the storage. The default is `id`, which is new for each file. */
  nameOf?(id: string, file: File): string;
  keyEnding?: string;
  /** In bytes. Files must be smaller. */
  limit?: number;
  /** True for files that may be too large for one request. */
  inParts?: boolean;
}

export const pdfEnding = (id: string, { type }: File): string =>
  type === 'application/pdf' ? `${id}.pdf` : id;

/** Creates a list of uploads. Destroying the calling component stops running uploads. */
export function fileUploads(place: UploadPlace): FileUploads {
  const connection = inject(PlatformConnection);
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const isAccepted = fileCheck();
  const items = signal<readonly Upload[]>([]);
  const size = signal(0);
  const isTooLarge = computed(() => size() >= (place.limit ?? Infinity));
  const unsent = new Map<string, { file: File; controller: AbortController }>();
  inject(DestroyRef).onDestroy(() => unsent.forEach(({ controller }) => controller.abort()));

  const keyOf = (uuid: string) => `${place.folder()}/${uuid}${place.keyEnding ?? ''}`;
  const change = (uuid: string, changes: Partial<Upload>) =>
    items.update((all) => all.map((item) => (item.uuid === uuid ? { ...item, ...changes } : item)));
  const remove = (uuid: string) => {
    items.update((all) => all.filter((item) => item.uuid !== uuid));
    unsent.get(uuid)?.controller.abort();
    unsent.delete(uuid);
  };
  const send = async (uuid: string): Promise<boolean> => {
    const { file, controller } = unsent.get(uuid)!;
    const { signal } = controller;
    const { type } = file;
    const key = keyOf(uuid);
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
    }
  };
  const retry = (uuid: string) => {
    if (items().some((item) => item.uuid === uuid && item.state === 'failed')) void send(uuid);
  };
  // Retry failed uploads when the connection works again.
  effect(() => {
    if (connection.status() !== 'connected') return;
    untracked(() => items().forEach(({ uuid }) => retry(uuid)));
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
      unsent.set(uuid, { file, controller: new AbortController() });
      return send(uuid);
    },
    retry,
    remove,
    clear() {
      items().forEach(({ uuid }) => remove(uuid));
      size.set(0);
    },
    restore: (files) =>
      items.set(
        files.map(({ uuid, type = '', name = '' }) => ({ uuid, type, name, state: 'stored', progress: 1 })),
      ),
    async findLost(onError) {
      const stored = items().filter(({ state }) => state === 'stored');
      const checks = stored.map(async ({ uuid }) => {
        const exists = await connection.call('fileExistsBucket', keyOf(uuid)).catch(onError);
        return exists ? [] : [uuid];
      });
      return (await Promise.all(checks)).flat();
    },
  };
}
