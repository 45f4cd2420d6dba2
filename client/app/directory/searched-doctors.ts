import { Injectable } from '@angular/core';
import { methodResources } from '@app/data/method-resource';

/** Caches the doctors, so that the search can show results while it reloads them. */
@Injectable()
export class SearchedDoctors {
  private readonly lists = methodResources('getDoctorsList');

  get() {
    return this.lists();
  }
}
