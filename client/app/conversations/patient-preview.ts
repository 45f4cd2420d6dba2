/*
 * Shows who asked a question: nickname or anonymous code, then gender, age, city and mood as far
 * as they are known. Parents can project further labels into the same row, as the conversation
 * header does for animals.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { AnonymousIdPipe } from '@app/pipes/anonymous-id.pipe';
import { PatientAgePipe } from '@app/pipes/patient-age.pipe';
import { PatientGenderPipe } from '@app/pipes/patient-gender.pipe';
import type { Question } from '@model/records/question';
import { EmotionalStates } from '@model/tables/emotional-states';

/**
 * The keys are the stored gender values, with separate ones for people and animals. A value
 * without an entry gives undefined, and the template then leaves out the icon but keeps the text.
 */
const genderIcons: Partial<Record<string, string>> = {
  male: 'male',
  female: 'female',
  mascul: 'mars',
  femela: 'venus',
  altul: 'genderless',
  'nu stiu': 'question circle outline',
};

@Component({
  selector: 'patient-preview',
  template: `
    <i class="user circle icon" aria-hidden="true"></i>
    <div>
      <strong>{{ details()?.nickname || 'Anonim ' + (question().owner | anonymousId) }}</strong>
      <span class="labels">
        @let age = question() | patientAge;
        @if (details()?.gender || age) {
          <span>
            @if (genderIcon(); as icon) {
              <i [class]="icon + ' icon'" aria-hidden="true"></i>
            }
            {{ question() | patientGender }} {{ age }}
          </span>
        }
        @if (details()?.city; as city) {
          <span><i class="map marker alternate icon" aria-hidden="true"></i> {{ city }}</span>
        }
        @if (mood(); as mood) {
          <span>{{ mood }}</span>
        }
        <ng-content />
      </span>
    </div>
  `,
  styleUrl: './patient-preview.css',
  imports: [AnonymousIdPipe, PatientAgePipe, PatientGenderPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PatientPreview {
  readonly question = input.required<Question>();

  protected readonly details = computed(() => this.question().patientDetails);
  protected readonly genderIcon = computed(() => genderIcons[this.details()?.gender ?? '']);
  /**
   * State 0 is a real mood, so the fallback uses `??` and the index -1, which has no entry. An
   * unknown state such as 99 also gives undefined, and no mood is drawn.
   */
  protected readonly mood = computed(() => EmotionalStates[this.details()?.emotionalState ?? -1]?.state);
}
