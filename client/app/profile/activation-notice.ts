/*
 * Tells doctors why their profile isn't public yet and what happens next, in one of three texts.
 * Being a resident is checked first and outweighs the documents flag: residents read that
 * activation is paused. For other doctors the flag decides between a request to upload documents
 * and the announcement that the team will get in touch by e-mail.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { MailLink } from '@app/kit/mail-link';
import { cachedFlag } from '@app/services/feature-flag';

/**
 * Doesn't check whether the profile is already active. `DoctorState` takes care of that by
 * rendering the notice only while the doctor isn't verified.
 */
@Component({
  selector: 'activation-notice',
  template: `
    @if (isResident()) {
      <div class="ui error message">
        <h2 class="header">Profilul tau trebuie activat de echipa Kelvora</h2>
        <p>Momentan procesul de activare pentru medici rezidenti este oprit.</p>
        <p>Va vom contacta in momentul cand se va relua.</p>
        <p>
          Pentru orice probleme ne puteți scrie la
          <mail-link />.
        </p>
      </div>
    } @else {
      <div class="ui info message">
        <h2 class="header">Profilul tău trebuie activat de echipa Kelvora</h2>
        @if (needsDocuments()) {
          <p>Profilul tău nu este afișat public momentan.</p>
          <p>
            Pentru activarea profilului, este necesară încărcarea documentelor din secțiunea “Documente“ de
            mai jos.
          </p>
          <p>
            Pentru orice probleme ne puteți scrie la
            <mail-link />.
          </p>
        } @else {
          <p>
            Profilul tău nu este afișat public momentan. Vei fi contactat de un membru al echipei Kelvora pe
            e-mail pentru activarea profilului.
          </p>
          <p>
            Dacă nu primeși un e-mail de la noi în 1-2 zile lucrătoare poți să ne contactezi la
            <mail-link />.
          </p>
          <p>
            Momentan ai posibilitatea să îți customizezi profilul public folosind butoanele de mai jos.
            Recomandăm să adaugi cât mai multe detalii, inclusiv o poză de profil.
          </p>
        }
      </div>
    }
  `,
  styles: `
    .message {
      padding: var(--gap);
    }
    h2 {
      padding-bottom: 0.5rem;
    }
  `,
  imports: [MailLink],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ActivationNotice {
  /**
   * `DoctorState` passes true only for the exact title category 'Medic Rezident', so a doctor
   * whose category is missing gets the texts for non-residents.
   */
  readonly isResident = input.required<boolean>();

  /** True if doctors upload their documents themselves. */
  protected readonly needsDocuments = cachedFlag('doctorsDocumentsFlag');
}
