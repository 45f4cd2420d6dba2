import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { DoctorLine } from '@app/doctor-profile/doctor-line';
import { LazyRowDirective, WhenDrawnDirective } from '@app/kit/lazy-row';
import { bySpecialty } from '@model/rules/by-specialty';
import { DoctorCategories } from '@model/tables/specialties';
import { CollapsibleList } from '../shared/collapsible-list';
import { onlineDoctors } from '../shared/online-doctors';
import { StoredSwitch } from '../stored-switch';

@Component({
  selector: 'video-meetings-admin',
  template: `
    <h1>Consultații video</h1>
    <table class="ui panel table">
      <thead>
        <tr>
          <th scope="col">Categorie</th>
          <th scope="col">Doctori</th>
        </tr>
      </thead>
      <tbody>
        @for (specialty of specialties; track specialty) {
          <tr [lazyRow]="'video ' + specialty">
            <th scope="row">{{ specialty }}</th>
            <td *whenDrawn>
              <collapsible-list title="Doctori" [entries]="groups().get(specialty) ?? []">
                <ng-template let-doctor>
                  <doctor-line [parts]="['category']" [doctor]="doctor" />
                  <stored-switch
                    [name]="'Consultații video: ' + doctor.doctorProfile.lastName"
                    [stored]="!!doctor.doctorProfile.videoMeeting"
                    [save]="save"
                    [subject]="doctor._id"
                  />
                </ng-template>
              </collapsible-list>
            </td>
          </tr>
        }
      </tbody>
    </table>
  `,
  styles: `
    tbody tr {
      --row-height: 7.25rem;
    }
    @media (min-width: 768px) {
      tbody tr {
        height: 4.4rem;
      }
      /* Aligns the specialty, so that it doesn't move when the rest of the row is drawn. */
      .panel.table th[scope='row'] {
        padding-top: calc(0.78571429em + 0.7rem);
      }
    }
  `,
  imports: [DoctorLine, CollapsibleList, LazyRowDirective, StoredSwitch, WhenDrawnDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class VideoMeetingsAdminComponent {
  private readonly connection = inject(PlatformConnection);

  protected readonly specialties = DoctorCategories;
  protected readonly doctors = onlineDoctors();
  protected readonly groups = computed(() => bySpecialty(this.doctors() ?? []));

  protected readonly save = (doctorId: string, isOn: boolean) =>
    this.connection.call('updateVideoMeetingValueForDoctor', doctorId, isOn);
}
