/*
 * Shows one medical test that a doctor offers, with its subtypes, its interpretations and their
 * fees, and lets the doctor edit or remove it. Editing is left to the parent, which is notified
 * through an output. Removal is done here: a click asks for confirmation, and only then is the
 * call sent with the ids of the user and the test.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { BusyDirective } from '@app/kit/busy';
import { confirmation } from '@app/kit/modal/confirmation';
import { userAction } from '@app/services/user-action';
import { byName, interpretationWithFee, OfferedTest } from '@model/rules/offered-tests';

@Component({
  selector: 'offered-test-card',
  template: `
    @let name = offered().test.name?.ro;
    <div class="ways">
      <h3>{{ name }}</h3>
      @for (type of interpretations(); track type._id) {
        <span class="ui basic label">{{ withFee(type) }}</span>
      }
    </div>
    <ul>
      @for (subtype of offered().subtypes; track subtype._id) {
        <li>{{ subtype.name?.ro }}</li>
      }
    </ul>
    <button type="button" class="ui button edit" [hidden]="isFixed()" (click)="edit.emit()">
      <i class="edit icon" aria-hidden="true"></i>
      Editează
      <span class="visually-hidden">{{ name }}</span>
    </button>
    <button
      type="button"
      class="ui button remove"
      [hidden]="isFixed()"
      [busy]="remove"
      (click)="askToRemove()"
    >
      <i class="remove icon" aria-hidden="true"></i>
      Șterge
      <span class="visually-hidden">{{ name }}</span>
    </button>
  `,
  styleUrl: './offered-test-card.css',
  imports: [BusyDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OfferedTestCard {
  private readonly accounts = inject(Accounts);
  private readonly confirm = confirmation();
  private readonly connection = inject(PlatformConnection);
  private readonly isMobile = inject(BreakpointService).isMobile;

  readonly offered = input.required<OfferedTest>();
  /**
   * If true, both buttons are hidden and the card can only be read.
   */
  readonly isFixed = input(false);
  readonly edit = output();

  protected readonly withFee = interpretationWithFee;
  /**
   * On mobile, the interpretations keep the order of the input. Otherwise they are sorted with
   * toSorted(), which returns a new array, so the array of the input isn't reordered.
   */
  protected readonly interpretations = computed(() => {
    const { interpretations } = this.offered();
    if (this.isMobile()) return interpretations;
    return interpretations.toSorted(byName);
  });

  /**
   * The template also passes this action to [busy] on the remove button. The user id is read at
   * the time of the call, and the code relies on somebody being logged in.
   */
  protected readonly remove = userAction(
    (testId: string) => this.connection.call('removeMedicalTest', this.accounts.userId()!, testId),
    'Analiza medicală nu a putut fi ștearsă.',
  );

  protected async askToRemove(): Promise<void> {
    const isConfirmed = await this.confirm({
      id: 'confirmRemovalModal',
      title: 'Confirmare ștergere',
      text: 'Ești sigur că vrei să ștergi analiza medicală?',
      icon: 'info circle',
      yes: 'Da',
      yesIcon: 'check',
      no: 'Nu',
      noIcon: 'close',
    });
    // Any other answer ends here without a call. The test is read after the dialog closes, so its
    // id is that of the test the card holds at that moment.
    if (isConfirmed) await this.remove(this.offered().test._id);
  }
}
