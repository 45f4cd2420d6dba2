/*
 * Shows a dialog with a table of the uses of one code: by whom, for which question and when. A
 * parent calls `open` with a code id, the id goes into the `codeId` signal, and `usages` takes its
 * argument from there. `rows` hands the loaded usages to the table in portions, and a hidden last
 * row asks for more when it is nearly in view. Without rows, the table shows a loader while
 * loading and a text once an empty result has arrived.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, signal, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { methodResource } from '@app/data/method-resource';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { Loader } from '@app/kit/loader';
import { infiniteList } from '@app/kit/infinite-list';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { NearEndDirective } from '@app/kit/near-end';
import { ProfilePicturePipe } from '@app/pipes/profile-picture.pipe';
import { fullName } from '@model/rules/full-name';
import { questionsPanelQuery } from '../shared/questions-panel-query';

/**
 * Rows are tracked by position, so after a reload the elements of a row are reused for whichever
 * usage now has that position. A usage without a question gets an empty cell instead of a link.
 */
@Component({
  selector: 'code-usages',
  template: `
    <kv-modal title="Utilizari cod">
      <modal-content>
        <table class="ui panel table">
          <thead>
            <tr>
              <th scope="col">Nume</th>
              <th scope="col">Intrebare</th>
              <th scope="col">Data</th>
            </tr>
          </thead>
          <tbody>
            @for (usage of rows.drawn(); track $index) {
              <tr>
                <td>
                  <span class="person">
                    <doctor-portrait size="32" [picture]="usage.profile | profilePicture" />
                    {{ fullName(usage.profile) }}
                  </span>
                </td>
                <td>
                  @if (usage.question; as question) {
                    <a
                      routerLink="/control-panel/questions"
                      [queryParams]="
                        questionsPanelQuery(question.questionId, {
                          assigned: question.questionAssigned,
                          answered: question.questionAnswered,
                        })
                      "
                      (click)="modal().hide()"
                      >{{ question.title }}</a
                    >
                  }
                </td>
                <td>{{ usage.usedAt | date: 'dd.MM.yyyy' }}</td>
              </tr>
            } @empty {
              <tr>
                <td colspan="3">
                  @if (usages.isLoading()) {
                    <span class="ui active centered inline loader"></span>
                  } @else if (usages.value()) {
                    Niciun rezultat
                  }
                </td>
              </tr>
            }
            @if (rows.hasMore()) {
              <tr aria-hidden="true" (nearEnd)="rows.showMore()"></tr>
            }
          </tbody>
        </table>
      </modal-content>
      <modal-actions>
        <button closesModal class="primary"><i class="check icon" aria-hidden="true"></i>Închide</button>
      </modal-actions>
    </kv-modal>
  `,
  styles: `
    .person {
      display: flex;
      gap: 0.5rem;
      align-items: center;
    }
  `,
  imports: [DatePipe, DoctorPortrait, Loader, NearEndDirective, ProfilePicturePipe, RouterLink, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CodeUsagesComponent {
  /**
   * Templates can only reach members of the class, so the imported functions are exposed as
   * fields.
   */
  protected readonly fullName = fullName;
  protected readonly questionsPanelQuery = questionsPanelQuery;
  /**
   * The link to a question uses this, too, to hide the dialog while the router navigates.
   */
  protected readonly modal = viewChild.required(KvModalComponent);
  /**
   * Undefined until the first `open`. The id is kept when the dialog closes, so `open` can meet
   * the same id again.
   */
  private readonly codeId = signal<string | undefined>(undefined);
  protected readonly usages = methodResource('getCodeUsages', () => [this.codeId()]);
  protected readonly rows = infiniteList(() => this.usages.value() ?? []);

  open(codeId: string): void {
    // Setting the signal to the same id doesn't reload the usages.
    if (this.codeId() === codeId) void this.usages.reload();
    // Must come after the comparison. If the id were set first, both ids would be equal each time,
    // and every opening would request a reload.
    this.codeId.set(codeId);
    this.modal().show();
  }
}
