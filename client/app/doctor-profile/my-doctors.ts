import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { Router } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { ProfileImageSrcPipe } from '@app/pipes/profile-image-src.pipe';
import { ProfilePicturePipe } from '@app/pipes/profile-picture.pipe';
import { SpecialtyLinePipe } from '@app/pipes/specialty-line.pipe';
import { liveQuery } from '@app/data/collection';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import type { User } from '@model/records/user';
import { NgLabelTemplateDirective, NgOptionTemplateDirective, NgSelectComponent } from '@ng-select/ng-select';

/** Takes a patient from the practice of one of their doctors to that of another. */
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
        @if (doctor | profilePicture; as picture) {
          <img [src]="picture | profileImageSrc" alt="" width="28" height="28" />
        } @else {
          <i class="user circle icon" aria-hidden="true"></i>
        }
        <span>{{ doctor | displayName }}, {{ doctor.doctorProfile | specialtyLine }}</span>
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
    img {
      flex: none;
      width: 1.75rem;
      height: 1.75rem;
      border-radius: 50%;
      object-fit: cover;
    }
    .icon {
      flex: none;
      width: 1.75rem;
      margin: 0;
      color: var(--muted);
      font-size: 1.75rem;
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
    ProfileImageSrcPipe,
    ProfilePicturePipe,
    SpecialtyLinePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MyDoctors {
  private readonly router = inject(Router);

  readonly doctorIds = input.required<readonly string[]>();
  readonly selectedDoctor = input.required<string>();

  private readonly subscription = subscribeTo('doctors', () => [this.doctorIds()]);
  private readonly records = liveQuery(
    Users,
    ({ _id, doctorProfile }) => doctorProfile && this.doctorIds().includes(_id),
  );
  protected readonly doctors = computed(() => (this.subscription.ready() ? this.records() : []));

  protected selectDoctor({ doctorProfile }: User, picker: NgSelectComponent): void {
    const username = doctorProfile?.virtualPractice?.username;
    if (username) void this.router.navigate(['/dr', username]);
    // Without a practice there is nowhere to go.
    else picker.writeValue(this.selectedDoctor());
  }
}
