/*
 * Shows the heading of a conversation: the question's title and, for a question about an animal,
 * labels with the details that are known. A doctor also sees a label on questions meant for the
 * virtual practice, which is why the component needs the role besides the question.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import type { Question } from '@model/records/question';

/**
 * Each animal label depends on a truthy value, so an empty breed or a weight of 0 shows nothing,
 * while 12 gives "12 kg". For `sterilised`, 'yes' gives one label, 'doesnt apply' or no value
 * gives none, and any other value gives the negative label. The title is marked as Romanian
 * whatever the interface language.
 */
@Component({
  selector: 'conversation-title',
  template: `
    @if (role() === 'doctor' && question().type?.isForVirtualPractice) {
      <span class="ui label">
        <i class="medkit icon" aria-hidden="true"></i> {{ 'De la cabinetul virtual' | i18n }}
      </span>
    }
    <h1 lang="ro">{{ question().title }}</h1>
    @if (question().patientDetails?.veterinary; as animal) {
      <div class="animal">
        @if (animal.animalType; as kind) {
          <span class="ui label"><i class="paw icon" aria-hidden="true"></i> {{ kind }}</span>
        }
        @if (animal.breed; as breed) {
          <span class="ui label"><i class="dna icon" aria-hidden="true"></i> {{ breed }}</span>
        }
        @if (animal.weight; as weight) {
          <span class="ui label"><i class="weight icon" aria-hidden="true"></i> {{ weight }} kg</span>
        }
        @if (animal.sterilised && animal.sterilised !== 'doesnt apply') {
          <span class="ui label">
            <i class="cut icon" aria-hidden="true"></i>
            {{ (animal.sterilised === 'yes' ? 'Sterilizat' : 'Nesterilizat') | i18n }}
          </span>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-bottom: 1.5rem;
      padding-bottom: 1rem;
      border-bottom: 1px solid var(--line);
      text-align: center;
      overflow-wrap: anywhere;
    }
    h1 {
      margin: 0;
    }
    .label {
      margin: 0 0 0.5rem;
    }
    .animal {
      display: flex;
      flex-wrap: wrap;
      gap: 0.5rem;
      justify-content: center;
      margin-top: 0.75rem;
    }
    .animal > .label {
      margin: 0;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConversationTitle {
  readonly question = input.required<Question>();
  protected readonly role = inject(Accounts).role;
}
