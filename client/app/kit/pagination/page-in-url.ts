/*
 * Reads the query parameter `page` as a signal; missing, non-numeric, zero or negative values
 * become 1.
 */
import { computed, inject, Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';

export function pageInUrl(): Signal<number> {
  const query = toSignal(inject(ActivatedRoute).queryParamMap);
  return computed(() => Math.max(parseInt(query()?.get('page') ?? '', 10) || 1, 1));
}
