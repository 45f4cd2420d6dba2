/*
 * Wraps `ng-select` for long lists of doctors and does the searching, sorting and limiting itself.
 * Typed text flows through `typed` and `term` into `found`, which holds all matches sorted by
 * specialty, and `drawn` passes only the first of them on to the list. Scrolling to the end raises
 * the limit, and a new search term resets it. Whether a `control` is given decides between
 * selecting several doctors and emitting one at a time.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  TemplateRef,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import type { User } from '@model/records/user';
import { bySpecialty } from '@model/rules/by-specialty';
import { doctorSearch } from '@model/rules/doctor-search';
import {
  NgMultiLabelTemplateDirective,
  NgOptionTemplateDirective,
  NgSelectComponent,
} from '@ng-select/ng-select';
import { Subject } from 'rxjs';
import { ALL_PARTS, DoctorLine } from './doctor-line';

/** The number of doctors rendered at first, and added each time the user scrolls to the end. */
const AT_ONCE = 12;
/** At most this many selected doctors are listed by name. */
const NAMED = 20;

/**
 * A searchable select for doctors, grouped by specialty. A choice emits `picked` and clears the field. With a `control`,
 * several doctors can be selected instead, and the control gets their ids.
 *
 *     <doctor-select [doctors]="doctors()" (picked)="assign($event)">
 *       <ng-template let-doctor>further details of the doctor</ng-template>
 *     </doctor-select>
 */
@Component({
  selector: 'doctor-select',
  template: `
    <ng-select
      #list
      class="tall-rows"
      [formControl]="control() ?? passing"
      [multiple]="!!control()"
      [bindValue]="control() ? '_id' : ''"
      [closeOnSelect]="!control()"
      [clearSearchOnAdd]="true"
      [items]="$any(drawn())"
      [groupBy]="$any(specialtyOf)"
      [trackByFn]="keyOf"
      [typeahead]="typed"
      [loading]="isLoading()"
      [loadingText]="'Se încarcă lista de doctori...' | i18n"
      [notFoundText]="'Nu s-a găsit niciun doctor' | i18n"
      [typeToSearchText]="'Nu s-a găsit niciun doctor' | i18n"
      [placeholder]="placeholder() + ' ...'"
      [ariaLabel]="placeholder()"
      [ariaLabelDropdown]="placeholder()"
      [clearAllText]="'Șterge' | i18n"
      (open)="opened.emit(); isOpen.set(true)"
      (close)="isOpen.set(false)"
      (search)="startOver(list)"
      (scrollToEnd)="limit.set(limit() + atOnce)"
      (change)="pass($event)"
    >
      <ng-template ng-multi-label-tmp let-chosen="items" let-clear="clear">
        @for (doctor of chosen.slice(0, named); track doctor._id) {
          <div class="ng-value">
            <span class="ng-value-icon" aria-hidden="true" (click)="clear(doctor)">×</span>
            <span class="ng-value-label">{{ byId().get(doctor._id) | displayName }}</span>
          </div>
        }
        @if (chosen.length > named) {
          <span>+ {{ chosen.length - named }}</span>
        }
      </ng-template>
      <ng-template ng-option-tmp let-doctor="item" let-option="item$">
        <doctor-line [doctor]="doctor" [parts]="parts()">
          @if (control() && option.selected) {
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
    NgMultiLabelTemplateDirective,
    NgOptionTemplateDirective,
    NgSelectComponent,
    NgTemplateOutlet,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorSelect {
  private readonly translate = inject(TranslateService);

  readonly doctors = input.required<readonly User[]>();
  readonly isLoading = input(false);
  readonly placeholder = input('Alege un doctor');
  readonly parts = input(ALL_PARTS);
  /**
   * Its presence switches the template to multiple selection, binds ids instead of whole doctors
   * and keeps the list open after a choice.
   */
  readonly control = input<FormControl<readonly string[]>>();
  readonly opened = output();
  readonly picked = output<User>();

  /**
   * The optional template inside the element, rendered in each option with that doctor as its
   * implicit variable.
   */
  protected readonly further = contentChild<TemplateRef<{ $implicit: User }>>(TemplateRef);
  /**
   * Takes the place of `control` when none is given. It holds a choice only until `pass` resets
   * it.
   */
  protected readonly passing = new FormControl<User | null>(null);
  protected readonly atOnce = AT_ONCE;
  protected readonly named = NAMED;

  /**
   * The list gets only the drawn rows, but a selected id may belong to a doctor outside them. The
   * labels therefore look the doctor up among all doctors.
   */
  protected readonly byId = computed(() => new Map(this.doctors().map((doctor) => [doctor._id, doctor])));
  /**
   * Given as `typeahead`, this makes `ng-select` leave the filtering to this component, so a
   * search covers all doctors and not just the drawn ones.
   */
  protected readonly typed = new Subject<string>();
  private readonly term = toSignal(this.typed, { initialValue: null });
  /**
   * Filters first, then groups and flattens again, so that doctors of one specialty are
   * neighbours. Otherwise the same heading could appear more than once in the list. Without a
   * term, all doctors stay.
   */
  private readonly found = computed(() => {
    const term = this.term();
    // Lets the search match translated texts, as the user sees them.
    const translated = (text: string) => this.translate.instant(text);
    const found = term ? this.doctors().filter(doctorSearch(term, translated)) : this.doctors();
    return [...bySpecialty(found).values()].flat();
  });
  /**
   * Grows from 12 to 24 to 36 as the user scrolls, and falls back to 12 when the term changes, so
   * that a new search doesn't render as many rows as the last one had reached.
   */
  protected readonly limit = linkedSignal({ source: this.term, computation: () => AT_ONCE });
  protected readonly drawn = computed(() => this.found().slice(0, this.limit()));

  /**
   * An arrow function, like `keyOf`, because `ng-select` calls both without this component as
   * `this`. Grouping by the translated name makes it the heading.
   */
  protected readonly specialtyOf = ({ doctorProfile }: User): string =>
    this.translate.instant(doctorProfile?.category ?? '');
  /**
   * Group headings have a label but no `_id`, so the label identifies them.
   */
  protected readonly keyOf = ({ _id, label }: { _id?: string; label?: string }) => _id ?? label;

  protected readonly isOpen = signal(false);

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    // Runs when the list opens and whenever the drawn doctors change, because either can alter the
    // panel's height. With "nearest", a panel that is already in view doesn't move.
    afterRenderEffect({
      write: () => {
        if (!this.isOpen() || !this.drawn().length) return;
        nativeElement.querySelector('ng-dropdown-panel')?.scrollIntoView({ block: 'nearest' });
      },
    });
  }

  /**
   * Called on each search. The highlighted option and the scroll position belong to the previous
   * results, so both are dropped, and the new matches are seen from the top. The panel is missing
   * while the list is closed.
   */
  protected startOver({ itemsList, element }: NgSelectComponent): void {
    itemsList.unmarkItem();
    const panel = element.querySelector('.ng-dropdown-panel-items');
    if (panel) panel.scrollTop = 0;
  }

  /**
   * The list reports changes in both modes. With a control, the ids are already in it and nothing
   * is emitted; clearing the field gives no choice and is ignored too.
   */
  protected pass(choice: User | User[] | undefined): void {
    if (this.control() || !choice) return;
    // Empties the field before emitting, so that the same doctor can be picked again at once.
    this.passing.reset();
    // Without a control, multiple selection is off, so the choice is a single doctor and the cast
    // holds.
    this.picked.emit(choice as User);
  }
}
