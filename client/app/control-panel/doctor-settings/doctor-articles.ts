/*
 * Edits a doctor's list of articles, each with a title and a link, and saves the list as a whole.
 * The stored list flows through followList() into fill(), which builds the form rows and keeps the
 * same list as the baseline. On saving, the rows, that baseline and the latest stored list are
 * merged, and the sent rows then become the new baseline.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormArray, Validators } from '@angular/forms';
import { CareerEntries } from '@app/doctor-editor/career-entries';
import type { EntryList } from '@app/doctor-editor/career-lists';
import { CareerEntry, careerEntry } from '@app/doctor-editor/profile-form';
import { BusyDirective } from '@app/kit/busy';
import { followList, markSaved, formValue } from '@app/kit/form/form-value';
import { userAction } from '@app/services/user-action';
import type { DoctorArticle } from '@model/records/doctor-profile';
import { mergeChanges } from '@model/rules/three-way-merge';
import { WebsiteRegex } from '@model/tables/limits';
import { DoctorPart } from './doctor-part';

/**
 * Used both by the template and by careerEntry() in fill(). The field names must match the keys of
 * DoctorArticle, because updateArticles casts the raw rows to that type without converting them.
 */
const articleList: EntryList = {
  heading: 'Articole Kelvora',
  add: 'Adaugă articol',
  fields: [
    { name: 'title', label: 'Titlu', placeholder: 'Infertilitatea la bărbați și femei' },
    {
      name: 'url',
      label: 'Link',
      placeholder: 'https://example.org/articole/infertilitatea',
      rule: Validators.pattern(WebsiteRegex),
      error: 'Scrie adresa întreagă, de exemplu https://exemplu.ro',
    },
  ],
};

@Component({
  selector: 'doctor-articles',
  template: `
    <div class="ui form">
      <career-entries [list]="articleList" [entries]="articles" />
    </div>
    <button
      type="button"
      class="ui primary button"
      [busy]="updateArticles"
      [disabled]="!canBeSaved()"
      (click)="updateArticles()"
    >
      <i class="check icon" aria-hidden="true"></i>
      Salvează
    </button>
  `,
  styles: `
    :host {
      display: block;
      margin-top: 1.5rem;
    }
    .primary {
      margin-top: 1rem;
    }
  `,
  imports: [BusyDirective, CareerEntries],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorArticles extends DoctorPart {
  protected readonly articleList = articleList;
  protected readonly articles = new FormArray<CareerEntry>([]);
  private readonly value = formValue(this.articles);
  /**
   * The list that the current edits started from, which the merge needs to tell edits from what
   * was already stored.
   */
  private originalArticles: DoctorArticle[] = [];

  constructor() {
    super();
    followList(
      this.articles,
      () => this.profile().medicalArticles ?? [],
      (stored) => this.fill(stored),
    );
  }

  protected canBeSaved(): boolean {
    // `dirty` and `valid` aren't signals. Reading the value signal makes the OnPush template check
    // them again after an edit.
    this.value();
    return this.articles.dirty && this.articles.valid;
  }

  protected readonly updateArticles = userAction(
    async () => {
      const rows = this.articles.getRawValue() as DoctorArticle[];
      // One blank field stops the whole save: with a title 'A' and a url '' the row fails the
      // test, and nothing is sent.
      if (!rows.every(({ title, url }) => title && url)) {
        this.toasts.error(
          'EROARE! Nu s-au putut actualiza articolele Kelvora deoarece cel puțin un câmp de la cel puțin un articol a rămas necompletat.',
        );
        return;
      }
      // A function rather than a value, so that the list is read when the arguments are built, not
      // when the button is clicked.
      const stored = () => this.latestProfile().medicalArticles ?? [];
      await this.connection.callFromRecords('updateKelvoraArticles', (withEdits) => [
        withEdits ? mergeChanges(rows, this.originalArticles, stored()) : stored(),
        this.doctor()._id,
      ]);
      // Runs only after the call has succeeded. After a failure the old baseline stays, so the
      // next attempt still merges against it.
      this.originalArticles = rows;
      markSaved(this.articles, rows);
      this.toasts.success(this.withName('S-au actualizat articolele Kelvora pentru'));
    },
    () => this.toasts.error(this.withName('EROARE! Nu s-au putut actualiza articolele Kelvora pentru')),
  );

  private fill(stored: DoctorArticle[]): void {
    this.originalArticles = stored;
    this.articles.clear();
    stored.forEach((article) => this.articles.push(careerEntry(articleList, article)));
  }
}
