/*
 * Offers a patient a way to go on after a question that got no answer: it names the assigned
 * doctors, warns if the doctor is offline and opens the form for another question. The flow object
 * decides which form opens and what it costs, and the price appears only if it is reduced.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { doctorName } from '@model/rules/doctor-title';
import { ConversationStore } from '../conversation-store';
import { followUpFlow } from './follow-up-flow';

/** The way on from a question that was closed without an answer. */
@Component({
  selector: 'ended-question',
  template: `
    @for (doctor of doctors(); track $index) {
      <h2>{{ 'Dorești să continui discuția cu' | i18n }} {{ doctor }}?</h2>
    }
    @if (!store.doctorStatusIsOnline()) {
      <div class="ui warning message">
        {{
          'Din păcate, doctorul este momentan inactiv. Însă poți adresa oricând întrebarea unui alt doctor.'
            | i18n
        }}
      </div>
    }
    <div class="ways">
      <button id="additionalQuestion" type="button" class="ui primary button" (click)="flow.write()">
        <i class="send icon" aria-hidden="true"></i> {{ 'Scrie întrebare suplimentară' | i18n }}
      </button>
    </div>
    @if (flow.isReduced()) {
      <p class="muted">
        {{ 'Beneficiază de preț redus' | i18n }} - {{ flow.price() }} {{ 'lei' | i18n }} /
        {{ 'întrebare' | i18n }}
      </p>
    }
  `,
  styleUrl: './patient-panel.css',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EndedQuestion {
  protected readonly store = inject(ConversationStore);
  /**
   * Injects services and starts a subscription, so it must be created here, while the component is
   * being constructed.
   */
  protected readonly flow = followUpFlow();

  /**
   * Gives one heading for each assigned doctor, and none if the question has no list of them.
   */
  protected readonly doctors = computed(() =>
    (this.store.question().assignedDoctors ?? []).map(({ doctorId }) =>
      doctorName(this.store.profileOf(doctorId)),
    ),
  );
}
