/*
 * Asks the administrator to confirm moving a doctor between a test's default interpretations and
 * one of its variants, or explains why the move is impossible. The modal opens when the store's
 * `moveToConfirm` receives a move, and its texts are computed from that move. Confirming runs the
 * callback carried by the move, so this component calls no server method itself.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  untracked,
  viewChild,
} from '@angular/core';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import type { InterpretationType } from '@model/records/medical-test';
import { isDangerous } from '@model/rules/doctor-move';
import { fullName } from '@model/rules/full-name';
import { CatalogueStore } from './catalogue-store';

/**
 * Gives, for example, 'Standard - 100 lei, Urgent - 150 lei'. A missing price shows as 0, and a
 * missing list gives an empty text.
 */
const listed = (types: readonly InterpretationType[] = []): string =>
  types.map(({ name, price }) => `${name?.ro ?? ''} - ${price?.ro ?? 0} lei`).join(', ');

@Component({
  selector: 'doctor-assignment-confirmation-modal',
  template: `
    <kv-modal id="doctorAssignmentConfirmationModal" class="small" [title]="title()">
      <modal-content>
        @if (move(); as move) {
          <p>
            <b>{{ doctorName() }}</b> ({{ move.doctor._id }})
            @switch (move.scenario) {
              @case ('ALREADY_IN_DEFAULT') {
                a ales deja varianta default pentru <b>{{ move.test.name?.ro }}</b>!
              }
              @case ('ALREADY_IN_VARIANT') {
                este deja ales în varianta <b>{{ move.variant.name }}</b>!
              }
              @case ('REMOVED_FROM_VARIANT') {
                a ales deja această variantă!
              }
            }
          </p>
          @if (comparison(); as comparison) {
            <div class="ui message" [class.warning]="comparison.isDangerous">
              <p>
                <b>{{ comparison.fromName }}</b> {{ comparison.from }}
              </p>
              <p>
                <b>{{ comparison.toName }}</b> {{ comparison.to }}
              </p>
            </div>
          }
          <p>{{ consequence() }}</p>
        }
      </modal-content>
      <modal-actions>
        @if (canConfirm()) {
          <button closesModal></button>
          <button type="button" class="ui primary button" (click)="confirmAssignment()">
            <i class="check icon" aria-hidden="true"></i>
            Confirmă
          </button>
        } @else {
          <button closesModal>
            <i class="check icon" aria-hidden="true"></i>
            Ok
          </button>
        }
      </modal-actions>
    </kv-modal>
  `,
  imports: [...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MedicalTestDoctorAssignmentConfirmationComponent {
  protected readonly modal = viewChild.required(KvModalComponent);
  /**
   * This is the store's own signal and not a copy, so a move set anywhere in the catalogue reaches
   * the modal.
   */
  protected readonly move = inject(CatalogueStore).moveToConfirm;

  /**
   * Also true while there is no move, because `undefined` differs from the blocked scenario.
   */
  protected readonly canConfirm = computed(() => this.move()?.scenario !== 'ALREADY_IN_VARIANT');
  protected readonly title = computed(() =>
    this.canConfirm()
      ? 'Ești sigur că vrei să faci această modificare?'
      : 'Modificarea nu poate fi realizată!',
  );
  protected readonly doctorName = computed(() => `Dr. ${fullName(this.move()?.doctor)}`);

  protected readonly comparison = computed(() => {
    const { scenario, test, variant } = this.move()!;
    // Nothing would change for the doctor here, so there is nothing to compare and the template
    // leaves the box out.
    if (scenario === 'ALREADY_IN_VARIANT') return undefined;
    const isJoining = scenario === 'ALREADY_IN_DEFAULT';
    // The default variant is the test itself, with its own interpretations. A joining doctor goes
    // from `test` to `variant`, and a removed one goes from `variant` to `test`. The danger check
    // depends on this direction.
    const [from, to] = isJoining ? [test, variant] : [variant, test];
    return {
      isDangerous: isDangerous(from.interpretation, to.interpretation),
      fromName: isJoining ? 'Varianta default:' : 'Varianta curentă:',
      from: listed(from.interpretation),
      toName: isJoining ? 'Noua variantă:' : 'Varianta default:',
      to: listed(to.interpretation),
    };
  });

  /**
   * Covers the three scenarios, so no default is needed. A scenario added to `DoctorMove` needs
   * its text here and its case in the template.
   */
  protected readonly consequence = computed(() => {
    switch (this.move()!.scenario) {
      case 'ALREADY_IN_DEFAULT':
        return 'Tipurile de interpretări din varianta default care nu apar în noua variantă vor fi scoase din setările doctorului, iar el va trebui să le aleagă din nou manual. Cele care apar în noua variantă, vor avea prețurile modificate conform noii variante. Dacă noua variantă nu are niciun tip de interpretare, analiza va fi ștearsă complet din profilul doctorului.';
      case 'ALREADY_IN_VARIANT':
        return 'Doctorul trebuie mai întâi scos din acea variantă înainte de a fi adăugat în aceasta.';
      case 'REMOVED_FROM_VARIANT':
        return 'Tipurile de interpretări din varianta curentă care nu apar în varianta default vor fi scoase din setările doctorului, iar el va trebui să le aleagă din nou manual. Cele care apar în varianta default, vor avea prețurile modificate conform variantei default. Dacă varianta default nu are niciun tip de interpretare, analiza va fi ștearsă complet din profilul doctorului.';
    }
  });

  constructor() {
    effect(() => {
      // Only `move` should trigger the effect. `untracked` keeps signals read while showing the
      // modal from running it again. The move isn't cleared after closing, so reopening takes a
      // new object: setting the same one again notifies nobody.
      if (this.move()) untracked(() => this.modal().show({ allowMultiple: true }));
    });
  }

  protected confirmAssignment(): void {
    // `confirm` returns nothing to wait for, so the modal closes at once, even if the callback has
    // started a call to the server.
    this.move()!.confirm();
    this.modal().hide();
  }
}
