import { Injectable } from '@angular/core';
import { answersOf } from '@app/data/answer-of';

/** All doctors, asked for whenever a search is opened. Until then it shows those of before. */
@Injectable()
export class SearchedDoctors {
  private readonly lists = answersOf('getDoctorsList');

  get() {
    return this.lists();
  }
}
