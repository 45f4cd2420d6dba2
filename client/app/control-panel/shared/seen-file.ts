import { computed, linkedSignal, untracked } from '@angular/core';
import { PlatformError } from '@model/ddp/messages';

const REPLACED = 'Fișierul a fost înlocuit între timp. Vezi-l înainte să decizi.';

/** A doctor's file on which administrators decide: the doctor may send another one while they read it. */
export function seenFile(storedFile: () => string | undefined) {
  const stored = computed(storedFile);
  /** The one that stood here first, or that was looked at since. */
  const seen = linkedSignal<string | undefined, string | undefined>({
    source: stored,
    computation: (fileId, before) => before?.value ?? fileId,
  });
  const news = computed(() => (stored() && stored() !== seen() ? REPLACED : ''));
  return {
    /** Why nothing can be decided yet, if so. */
    news,
    /** The stored file is before the administrator, or comes from there. */
    see: () => seen.set(untracked(stored)),
    /** Rejects what is to be decided on a file that nobody has seen. */
    requireSeen(): void {
      if (untracked(news)) throw new PlatformError(409, REPLACED);
    },
  };
}
