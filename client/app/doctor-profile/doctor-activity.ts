/*
 * Displays figures about a doctor's activity, which the parent passes in, and reports through an
 * output when the testimonials are asked for. It also returns the keyboard focus to the link to
 * the testimonials when the user comes back from a URL with a fragment.
 */
import { DecimalPipe } from '@angular/common';
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ResponseTimePipe } from '@app/pipes/response-time.pipe';
import type { DoctorBadges } from '@model/records/doctor-profile';
import { ProfileSection } from './profile-section';

@Component({
  selector: 'doctor-activity',
  templateUrl: './doctor-activity.html',
  styles: `
    ul {
      display: grid;
      gap: 0.6rem;
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li {
      display: grid;
      grid-template-columns: 2rem 1fr;
    }
    .icon {
      margin: 0.1rem 0 0;
      color: var(--primary);
      font-size: 1.2rem;
    }
    small {
      display: block;
      font-size: var(--text-small);
    }
  `,
  imports: [DecimalPipe, RouterLink, TranslatePipe, ResponseTimePipe, ProfileSection],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorActivity {
  readonly badges = input<DoctorBadges>();
  readonly showsRatio = input<boolean>();
  readonly patientsHelped = input<number>();
  readonly hasAnswered = input<boolean>();
  readonly testimonials = input<number>();
  readonly testimonialsAsked = output();

  private readonly toTestimonials = viewChild<ElementRef<HTMLElement>>('toTestimonials');

  constructor() {
    const { lastSuccessfulNavigation: latest } = inject(Router);
    // Remembered so that the navigation already completed at creation doesn't move the focus, even
    // if it was a "back" itself.
    const opening = latest();
    afterRenderEffect(() => {
      const navigation = latest();
      const isBack = navigation !== opening && navigation?.trigger === 'popstate';
      // The fragment belongs to the URL just left. The element is read untracked, so that its
      // later appearance doesn't take the focus without a new navigation.
      if (isBack && navigation.previousNavigation?.finalUrl?.fragment)
        untracked(this.toTestimonials)?.nativeElement.focus();
    });
  }
}
