/*
 * Draws a table with one body per specialty, in which dynamic questions are set up. The online
 * doctors, the settings and the groups are requested here and shared by the rows, so a reload
 * started by one row refreshes the others too.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { methodResource } from '@app/data/method-resource';
import { LazyRowDirective } from '@app/kit/lazy-row';
import { bySpecialty } from '@model/rules/by-specialty';
import { DoctorCategories } from '@model/tables/specialties';
import { onlineDoctors } from '../shared/online-doctors';
import { SpecialtySettings } from './specialty-settings';

@Component({
  selector: 'dynamic-questions-admin',
  template: `
    <h1>Întrebări dinamice</h1>
    <table class="ui panel table">
      <thead>
        <tr>
          <th scope="col">Categorie</th>
          <th scope="col">Doctori</th>
          <th scope="col">Grupuri</th>
          <th scope="col">ON/OFF</th>
          <th scope="col">Timp raspuns</th>
        </tr>
      </thead>
      @for (specialty of specialties; track specialty) {
        <tbody
          [lazyRow]="'dynamic ' + specialty"
          [specialtySettings]="specialty"
          [doctors]="doctors() && (bySpecialty().get(specialty) ?? [])"
          [settingsResource]="settings"
          [groupsResource]="groups"
        ></tbody>
      }
    </table>
  `,
  styles: `
    @media (min-width: 992px) {
      table {
        table-layout: fixed;
      }
      th:first-child {
        width: 18%;
      }
      th:nth-child(3) {
        width: 22%;
      }
      th:nth-child(4) {
        width: 7.75rem;
      }
      th:last-child {
        width: 13.5rem;
      }
    }
    @media (max-width: 991px) {
      thead {
        position: absolute;
        clip-path: inset(50%);
      }
    }
  `,
  imports: [LazyRowDirective, SpecialtySettings],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DynamicQuestionsAdminComponent {
  /**
   * A specialty's name is also the track key of its row and part of its lazyRow key, so the names
   * must be unique.
   */
  protected readonly specialties = DoctorCategories;
  /**
   * The template passes undefined on instead of replacing it with an empty list, so that a row can
   * tell loading from having no doctor online.
   */
  protected readonly doctors = onlineDoctors();
  /**
   * Sorts the doctors into specialties once for the whole table. A specialty without an entry gets
   * an empty list in the template.
   */
  protected readonly bySpecialty = computed(() => bySpecialty(this.doctors() ?? []));
  /**
   * This resource and the next are handed to the rows whole, not as values, because a row must
   * also be able to reload them after a change.
   */
  protected readonly settings = methodResource('getDynamicQuestionsSettings');
  protected readonly groups = methodResource('getDynamicDoctorsGroups');
}
