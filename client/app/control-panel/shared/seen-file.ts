import { computed, linkedSignal, untracked } from '@angular/core';
import { PlatformError } from '@model/ddp/messages';

const REPLACED = 'Fișierul a fost înlocuit între timp. Vezi-l înainte să decizi.';

/** Keeps administrators from deciding on a doctor's file that was replaced since they last saw it. */
export function seenFile(storedFile: () => string | undefined) {
  const stored = computed(storedFile);
  /** The id of the first file, or of the stored file at the latest call of `see()`. */
  const seen = linkedSignal<string | undefined, string | undefined>({
    source: stored,
    computation: (fileId, before) => before?.value ?? fileId,
  });
  const news = computed(() => (stored() && stored() !== seen() ? REPLACED : ''));
  return {
    /** A message if the file was replaced, otherwise an empty text. */
    news,
    /** Marks the stored file as seen by the administrator. */
    see: () => seen.set(untracked(stored)),
    /** Throws if the file was replaced since the administrator last saw it. */
    requireSeen(): void {
      if (untracked(news)) throw new PlatformError(409, REPLACED);
    },
  };
}
