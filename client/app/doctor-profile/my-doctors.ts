/*
 * Offers a dropdown of a patient's doctors and opens the practice page of the one picked. The ids
 * from the parent drive both a subscription, which brings the records, and a live query, which
 * reads them from the client's collection. The list stays empty until the subscription is ready,
 * and the dropdown appears from two doctors on. One template draws both the options and the
 * selected entry, so they look alike.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { Router } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { JoinedPipe } from '@app/pipes/joined.pipe';
import { ProfilePicturePipe } from '@app/pipes/profile-picture.pipe';
import { SpecialtyLinePipe } from '@app/pipes/specialty-line.pipe';
import { liveQuery } from '@app/data/collection';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import type { User } from '@model/records/user';
import { NgLabelTemplateDirective, NgOptionTemplateDirective, NgSelectComponent } from '@ng-select/ng-select';
import { DoctorPortrait } from '@app/kit/doctor-portrait';

/** Lets patients switch between the practice pages of their doctors. */
@Component({
  selector: 'my-doctors',
  template: `
    @if (doctors().length > 1) {
      <ng-select
        #picker
        bindValue="_id"
        [placeholder]="'Doctorii tăi' | i18n"
        [ariaLabel]="'Doctorii tăi' | i18n"
        [ariaLabelDropdown]="'Doctorii tăi' | i18n"
        [items]="$any(doctors())"
        [clearable]="false"
        [searchable]="false"
        [ngModel]="selectedDoctor()"
        (change)="selectDoctor($event, picker)"
      >
        <ng-template ng-label-tmp let-item="item">
          <ng-container *ngTemplateOutlet="entry; context: { $implicit: item }" />
        </ng-template>
        <ng-template ng-option-tmp let-item="item">
          <ng-container *ngTemplateOutlet="entry; context: { $implicit: item }" />
        </ng-template>
      </ng-select>
    }
    <ng-template #entry let-doctor>
      <span class="entry">
        <doctor-portrait size="28" [picture]="doctor | profilePicture" />
        <span>{{ [doctor | displayName, doctor.doctorProfile | specialtyLine] | joined }}</span>
      </span>
    </ng-template>
  `,
  styles: `
    .entry {
      display: flex;
      align-items: center;
      gap: 0.5rem;
    }
    .entry > span {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
  imports: [
    FormsModule,
    NgLabelTemplateDirective,
    NgOptionTemplateDirective,
    NgSelectComponent,
    NgTemplateOutlet,
    TranslatePipe,
    DisplayNamePipe,
    DoctorPortrait,
    JoinedPipe,
    ProfilePicturePipe,
    SpecialtyLinePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MyDoctors {
  private readonly router = inject(Router);

  readonly doctorIds = input.required<readonly string[]>();
  /**
   * The `_id` of the doctor to show as selected. It is bound one way, so picking an entry doesn't
   * change it; the parent has to pass a new value.
   */
  readonly selectedDoctor = input.required<string>();

  /**
   * The arguments are given as a function that reads the input, so they can follow a change of
   * `doctorIds`.
   */
  private readonly subscription = subscribeTo('doctors', () => [this.doctorIds()]);
  /**
   * The collection can also hold users who were loaded for other reasons, hence the filter by id.
   * Records without a doctor profile are left out too, since the entries are drawn from it.
   */
  private readonly records = liveQuery(
    Users,
    ({ _id, doctorProfile }) => doctorProfile && this.doctorIds().includes(_id),
  );
  /**
   * Waiting for readiness keeps a half-filled list from showing while records are still coming in.
   */
  protected readonly doctors = computed(() => (this.subscription.ready() ? this.records() : []));

  /**
   * The event carries the whole user record although `bindValue` is `_id`; that setting affects
   * the model value, not what `change` emits.
   */
  protected selectDoctor({ doctorProfile }: User, picker: NgSelectComponent): void {
    const username = doctorProfile?.virtualPractice?.username;
    // In the other case the dropdown already displays the new pick while `selectedDoctor` is
    // unchanged, so the `ngModel` binding would not write it again. Writing the value to the
    // picker directly is what restores the display.
    if (username) void this.router.navigate(['/dr', username]);
    // If the doctor has no practice page, select the previous doctor again.
    else picker.writeValue(this.selectedDoctor());
  }
}
