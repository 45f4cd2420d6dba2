/*
 * Tells a doctor with an empty list why there are no questions: the profile isn't activated yet,
 * the doctor is online and waiting, or the doctor is offline.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { EmptyState } from '@app/kit/empty-state';
import type { DoctorProfile } from '@model/records/doctor-profile';
import { takesQuestions } from '@model/rules/question-doctors';

/**
 * The activation message doesn't depend on the status, so an unverified profile that is offline
 * shows two messages. A status other than green or red adds nothing.
 */
@Component({
  selector: 'no-questions',
  template: `
    @if (!profile().verified) {
      <div class="ui info message">
        <h2 class="header">Profilul tău nu este încă activat!</h2>
        <p>Odată ce profilul tău este activat de către echipa Kelvora, vei putea primi întrebări.</p>
      </div>
    }
    @if (profile().status === 'green') {
      <empty-state picture="conversations" title="Se așteaptă întrebări ...">
        <p>Vei primi o notificare când sosește o întrebare</p>
      </empty-state>
    } @else if (profile().status === 'red') {
      <div class="ui info message">
        <h2 class="header">
          Profilul tău este offline{{ takesInPractice() ? '' : ' și de aceea nu vei primi întrebări noi' }}!
        </h2>
        <p>
          Pentru a fi din nou online, activează opțiunea "<b>Vrei să primești întrebări?</b>" din
          <a routerLink="/profile">profilul tău</a>.
        </p>
      </div>
    }
  `,
  imports: [EmptyState, RouterLink],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NoQuestions {
  readonly profile = input.required<DoctorProfile>();
  /**
   * If true, the offline heading leaves out the claim that no new questions will arrive, because
   * `takesQuestions` still accepts some for this profile.
   */
  protected readonly takesInPractice = computed(() => takesQuestions(this.profile(), true));
}
