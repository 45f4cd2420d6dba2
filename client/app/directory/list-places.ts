import { Injectable } from '@angular/core';

interface Place {
  scrollTop: number;
  /** The `href` of the focused link. */
  link?: string | null;
}

/** Stores the scroll position and the focused link of each list. */
@Injectable({ providedIn: 'root' })
export class ListPlaces extends Map<string, Place> {}
