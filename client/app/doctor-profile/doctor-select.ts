import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  contentChild,
  input,
  output,
  TemplateRef,
} from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import type { User } from '@model/records/user';
import { matchesDoctor } from '@model/rules/doctor-search';
import { NgLabelTemplateDirective, NgOptionTemplateDirective, NgSelectComponent } from '@ng-select/ng-select';
import { DoctorLine } from './doctor-line';

/**
 * A searchable list of doctors under their specialties. `control` holds the chosen doctor, or with `multiple` the ids
 * of all. Without a control the list only tells who was `picked`, and is empty again at once.
 *
 *     <doctor-select [doctors]="doctors()" (picked)="assign($event)">
 *       <ng-template let-doctor>what else each doctor's entry shows</ng-template>
 *     </doctor-select>
 */
@Component({
  selector: 'doctor-select',
  template: `
    <ng-select
      [formControl]="control() ?? passing"
      [multiple]="multiple()"
      [bindValue]="multiple() ? '_id' : ''"
      [closeOnSelect]="!multiple()"
      [clearable]="clearable()"
      [items]="$any(doctors())"
      [groupBy]="$any(specialtyOf)"
      [searchFn]="$any(search())"
      [virtualScroll]="!further()"
      [loading]="isLoading()"
      [loadingText]="'Se încarcă lista de doctori...' | i18n"
      [notFoundText]="'Nu s-a găsit niciun doctor' | i18n"
      [placeholder]="placeholder() + ' ...'"
      [ariaLabel]="placeholder()"
      [ariaLabelDropdown]="placeholder()"
      [clearAllText]="'Șterge' | i18n"
      (open)="opened.emit()"
      (change)="pass($event)"
    >
      <ng-template ng-label-tmp let-doctor="item" let-clear="clear">
        @if (multiple()) {
          <span class="ng-value-icon" aria-hidden="true" (click)="clear(doctor)">×</span>
        }
        <span class="ng-value-label">{{ doctor | displayName }}</span>
      </ng-template>
      <ng-template ng-option-tmp let-doctor="item" let-option="item$">
        <doctor-line [doctor]="doctor">
          @if (multiple() && option.selected) {
            <span><i class="green check icon" aria-hidden="true"></i>{{ 'Selectat' | i18n }}</span>
          }
          <ng-container
            [ngTemplateOutlet]="further() ?? null"
            [ngTemplateOutletContext]="{ $implicit: doctor }"
          />
        </doctor-line>
      </ng-template>
    </ng-select>
  `,
  styles: `
    :host {
      display: block;
      text-align: left;
    }
  `,
  imports: [
    DisplayNamePipe,
    DoctorLine,
    NgLabelTemplateDirective,
    NgOptionTemplateDirective,
    NgSelectComponent,
    NgTemplateOutlet,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorSelect {
  readonly doctors = input.required<readonly User[]>();
  readonly isLoading = input(false);
  readonly placeholder = input('Alege un doctor');
  readonly search = input<(term: string, doctor: User) => boolean>((term, doctor) =>
    matchesDoctor(term, doctor),
  );
  readonly control = input<FormControl<User | null> | FormControl<readonly string[]>>();
  readonly multiple = input(false, { transform: booleanAttribute });
  readonly clearable = input(true);
  readonly opened = output();
  readonly picked = output<User>();

  protected readonly further = contentChild<TemplateRef<{ $implicit: User }>>(TemplateRef);
  protected readonly passing = new FormControl<User | null>(null);

  protected readonly specialtyOf = ({ doctorProfile }: User): string => doctorProfile?.category ?? '';

  protected pass(choice: User | User[] | undefined): void {
    if (this.multiple() || !choice) return;
    this.passing.reset();
    this.picked.emit(choice as User);
  }
}
