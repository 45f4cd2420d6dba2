import { computed, linkedSignal } from '@angular/core';
import { PlatformError } from '@model/ddp/messages';

const REPLACED = 'Fișierul a fost înlocuit între timp. Vezi-l înainte să decizi.';

/** Prevents administrators from deciding on a doctor's file that was replaced after they saw it. */
export function seenFile(storedFile: () => string | undefined) {
  const stored = computed(storedFile);
  const seen = linkedSignal<string | undefined, string | undefined>({
    source: stored,
    computation: (fileId, before) => before?.value ?? fileId,
  });
  const news = computed(() => (stored() && stored() !== seen() ? REPLACED : ''));
  return {
    /** A message if the file was replaced, otherwise an empty text. */
    news,
    see: () => seen.set(stored()),
    requireSeen(): void {
      if (news()) throw new PlatformError(409, REPLACED);
    },
  };
}
