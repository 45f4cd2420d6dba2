import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { ConversationStore } from '../conversation-store';

/** Tells a doctor why there is no place for the answer, and where to go on. */
@Component({
  selector: 'doctor-notices',
  template: `
    @if (store.shows('takenByOther')) {
      <div class="ui info message">
        <h2 class="header">Un alt doctor a preluat această întrebare</h2>
        <p>Ce ai scris aici rămâne păstrat, dacă o preiei din nou.</p>
        <a routerLink="/conversations">Vezi întrebările în așteptare</a>
      </div>
    }
    @if (store.shows('awaitsVerification')) {
      <div class="ui info message">
        <h2 class="header">Vei putea răspunde după activarea profilului</h2>
        <a routerLink="/profile/overview">Vezi ce mai este necesar</a>
      </div>
    }
    @if (store.shows('nextQuestion')) {
      <div class="ui info message">
        <h2 class="header">Pacientul a scris o întrebare suplimentară</h2>
        <a [routerLink]="['/conversations', store.question().childId]">Deschide întrebarea suplimentară</a>
      </div>
    }
  `,
  host: { role: 'status' },
  imports: [RouterLink],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorNotices {
  protected readonly store = inject(ConversationStore);
}
