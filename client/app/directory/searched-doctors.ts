import { Injectable } from '@angular/core';
import { methodResources } from '@app/data/method-resource';

/** All doctors, asked for whenever a search is opened. Until then it shows those of before. */
@Injectable()
export class SearchedDoctors {
  private readonly lists = methodResources('getDoctorsList');

  get() {
    return this.lists();
  }
}
