import { Injectable } from '@angular/core';
import { answersOf } from '@app/data/answer-of';

/** All doctors, asked for when a search is opened for the first time. They stay as long as the doctors page. */
@Injectable()
export class SearchedDoctors {
  private readonly lists = answersOf('getDoctorsList');

  get() {
    return this.lists();
  }
}
