/*
 * Keeps the file of each running upload in one signal for the whole app, so that a screen opened
 * later can still show it.
 */
import { Injectable, signal } from '@angular/core';
import type { DataFile } from '@app/services/uploads/data-files';
import type { DoctorDocumentKey } from '@model/tables/documents';

/** Documents that are being uploaded. The uploads continue when the doctor opens another screen. */
@Injectable({ providedIn: 'root' })
export class DocumentUploads {
  private readonly files = signal<Readonly<Partial<Record<DoctorDocumentKey, DataFile>>>>({});

  of(key: DoctorDocumentKey): DataFile | undefined {
    return this.files()[key];
  }

  async show(key: DoctorDocumentKey, file: DataFile, sending: Promise<unknown>): Promise<void> {
    // Builds a new object, since changing the old one in place wouldn't notify the signal's
    // readers.
    const set = (shown: DataFile | undefined) => this.files.update((files) => ({ ...files, [key]: shown }));
    set(file);
    try {
      await sending;
    } finally {
      // Runs after a failure too, while the error still reaches the caller.
      set(undefined);
    }
  }
}
