import { Injectable } from '@angular/core';

interface Place {
  scrollTop: number;
  /** The `href` of the focused link. */
  link?: string | null;
}

@Injectable({ providedIn: 'root' })
export class ListPlaces extends Map<string, Place> {}
