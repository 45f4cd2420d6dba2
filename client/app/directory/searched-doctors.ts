import { Injectable } from '@angular/core';
import { methodResources } from '@app/data/method-resource';

/** Caches all doctors, so that a reopened search can show them while it reloads. */
@Injectable()
export class SearchedDoctors {
  private readonly lists = methodResources('getDoctorsList');

  get() {
    return this.lists();
  }
}
