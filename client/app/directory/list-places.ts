import { Injectable } from '@angular/core';

interface Place {
  scrollTop: number;
  /** The `href` of the focused link. */
  link?: string | null;
}

/** Saves scroll position and focus by `DirectoryView.name`, also while the patient is on another page. */
@Injectable({ providedIn: 'root' })
export class ListPlaces extends Map<string, Place> {}
