/*
 * Fills the place of a doctor's profile with a picture and a hint to choose a doctor, and has no
 * state or logic of its own.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/**
 * The arrow swings 30px to the left, then 15px, and rests between 80% of one round and 20% of the
 * next, which is 0.8 of the 2 seconds.
 */
@Component({
  selector: 'doctor-profile-placeholder',
  template: `
    <img src="assets/empty/people.svg" alt="" width="120" height="120" />
    <p>
      <i class="arrow left icon" aria-hidden="true"></i>
      {{ 'alege un doctor' | i18n }}
    </p>
  `,
  styles: `
    :host {
      display: grid;
      gap: 1rem;
      place-content: center;
      justify-items: center;
      height: calc(100dvh - var(--menu-height) - 2rem);
      border: 1px solid var(--line);
      border-radius: var(--radius);
      background: var(--surface);
    }
    p {
      color: var(--muted);
      font-size: var(--text-large);
    }
    .icon {
      animation: point 2s ease infinite;
    }
    @keyframes point {
      0%,
      20%,
      50%,
      80%,
      100% {
        translate: 0;
      }
      40% {
        translate: -30px;
      }
      60% {
        translate: -15px;
      }
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorProfilePlaceholderComponent {}
