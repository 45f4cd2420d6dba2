import { Injectable } from '@angular/core';

interface Place {
  scrollTop: number;
  /** The address of the focused link. */
  link?: string | null;
}

/**
 * Where the patient left each view of the list, by its name. It outlasts the doctors page, since patients see their
 * own doctors on another one and come back from there.
 */
@Injectable({ providedIn: 'root' })
export class ListPlaces extends Map<string, Place> {}
