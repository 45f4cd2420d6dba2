import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import type { DoctorProfile } from '@model/records/doctor-profile';

/** Tells a doctor why no question is here, and what brings some. */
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
      <div class="nothing">
        <h2>Se așteaptă întrebări ...</h2>
        <p>Vei primi o notificare când sosește o întrebare</p>
      </div>
    } @else if (profile().status === 'red') {
      <div class="ui info message">
        <h2 class="header">Profilul tău este offline și de aceea nu vei primi întrebări noi!</h2>
        <p>
          Pentru a fi din nou online, activează opțiunea "<b>Vrei să primești întrebări?</b>" din
          <a routerLink="/profile">profilul tău</a>.
        </p>
      </div>
    }
  `,
  styles: `
    .message h2 {
      font-size: 1.1rem;
    }
    .nothing {
      padding: 3rem 1rem;
      color: var(--muted);
      text-align: center;
    }
    .nothing h2 {
      color: inherit;
    }
  `,
  imports: [RouterLink],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NoQuestions {
  readonly profile = input.required<DoctorProfile>();
}
