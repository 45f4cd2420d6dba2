/*
 * Offers a list of texts in an ng-select and hands each pick to the save function supplied by the
 * parent. The stored value flows through an optimistic value into the form control, and a pick
 * flows back from the control through the same optimistic value.
 */
import { ChangeDetectionStrategy, Component, effect, input } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { matchesOption } from '@app/kit/form/matches-option';
import { optimisticValue } from '@app/services/optimistic-value';
import { NgSelectComponent } from '@ng-select/ng-select';

/** A select field that saves each choice immediately. */
@Component({
  selector: 'stored-select',
  template: `
    <ng-select
      notFoundText="Niciun rezultat"
      clearAllText="Șterge"
      [formControl]="control"
      [items]="$any(items())"
      [placeholder]="placeholder()"
      [ariaLabel]="choice.value() ? name() + ': ' + choice.value() : name()"
      [ariaLabelDropdown]="name()"
      [clearable]="isOptional()"
      [searchable]="isOptional()"
      [searchFn]="matchesOption"
      (change)="pick()"
    />
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  imports: [NgSelectComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StoredSelect {
  readonly name = input.required<string>();
  readonly placeholder = input.required<string>();
  readonly items = input.required<readonly string[]>();
  readonly stored = input.required<string | undefined>();
  /** If true, the user can clear the choice and search the options. */
  readonly isOptional = input(true);
  readonly save = input.required<(choice: string | null) => Promise<unknown>>();

  /**
   * A missing stored value becomes null, the same empty value that the form control uses.
   */
  protected readonly choice = optimisticValue(
    () => this.stored() ?? null,
    () => `Nu s-a putut schimba „${this.name()}”.`,
  );
  protected readonly matchesOption = matchesOption;
  protected readonly control = new FormControl<string | null>(null);

  /**
   * Keeps the field in step with the value, including changes that come from elsewhere. Setting
   * the control from code doesn't fire ng-select's change output, so it causes no further save.
   */
  constructor() {
    effect(() => this.control.setValue(this.choice.value()));
  }

  /**
   * The control already holds the new value here, because ng-select updates the form before it
   * fires change.
   */
  protected pick(): void {
    const { value } = this.control;
    // The first pair of brackets after save reads the input, the second calls the function it
    // holds. So the request has already started when the optimistic value receives the choice and
    // the promise.
    void this.choice.save(value, this.save()(value));
  }
}
