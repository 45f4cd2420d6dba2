/*
 * A labelled multiple-choice field with links to select or clear everything. The parent owns the
 * form control, which holds the ids of the chosen options. Picks in the dropdown and clicks on the
 * links both write to that control, and a signal derived from it decides which links are visible.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { FormField } from '@app/kit/form/form-field';
import { matchesOption } from '@app/kit/form/matches-option';
import { NgSelectComponent } from '@ng-select/ng-select';
import { startWith, switchMap } from 'rxjs';

export interface Choice {
  _id: string;
  label: string;
}

/**
 * With five choices and three chosen, both links appear; with all five chosen, only the one for
 * clearing remains. Without any choices the dropdown is read-only. It stays open after a pick, so
 * several options can be chosen in a row.
 */
@Component({
  selector: 'choices-field',
  template: `
    <form-field [label]="label()">
      <ng-select
        multiple
        hideSelected
        bindValue="_id"
        notFoundText="Nu mai este nimic de ales"
        clearAllText="Șterge tot"
        [ariaLabelDropdown]="placeholder()"
        [closeOnSelect]="false"
        [formControl]="control()"
        [items]="$any(choices())"
        [placeholder]="placeholder()"
        [readonly]="!choices().length"
        [searchFn]="matchesOption"
      />
    </form-field>
    <div>
      @if (choices().length > chosen().length) {
        <button type="button" class="plain-button link" (click)="choose(choices())">Selectează tot</button>
      }
      @if (chosen().length) {
        <button type="button" class="plain-button link" (click)="choose([])">Șterge tot</button>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      display: flex;
      gap: 1.5rem;
      margin-top: -1rem;
      min-height: var(--touch);
    }
  `,
  imports: [FormField, NgSelectComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChoicesField {
  readonly label = input.required<string>();
  readonly placeholder = input.required<string>();
  readonly choices = input.required<readonly Choice[]>();
  readonly control = input.required<FormControl<readonly string[]>>();

  protected readonly matchesOption = matchesOption;
  /**
   * Turns the control's value into a signal, so that this OnPush template updates with it.
   * valueChanges doesn't report the current value, which is why startWith adds it, and switchMap
   * drops the old control if the input receives another. The empty initial value covers the time
   * before the first emission.
   */
  protected readonly chosen = toSignal(
    toObservable(this.control).pipe(
      switchMap((control) => control.valueChanges.pipe(startWith(control.value))),
    ),
    { initialValue: [] as readonly string[] },
  );

  protected choose(choices: readonly Choice[]): void {
    // Replaces the whole selection instead of adding to it, so an empty list clears the field.
    this.control().setValue(choices.map(({ _id }) => _id));
    // setValue leaves the control pristine, so without this line the form would not count the
    // change as an edit.
    this.control().markAsDirty();
  }
}
