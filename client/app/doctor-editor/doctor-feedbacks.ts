/*
 * Shows a doctor the testimonials from their own profile, newest first, in rows that are drawn
 * through the lazy-row directives. The list is computed from the profile signal, so it follows
 * changes of the profile. The message about having no testimonials waits until there is a profile,
 * so it doesn't appear while the profile is still undefined.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { BackBar } from '@app/kit/back-bar';
import { EmptyState } from '@app/kit/empty-state';
import { LazyRowDirective, WhenDrawnDirective } from '@app/kit/lazy-row';
import { ownDoctorProfile } from '@app/services/own-doctor';
import { OwnTestimonial } from './own-testimonial';

@Component({
  selector: 'doctor-feedbacks',
  template: `
    <back-bar link="/profile/overview" title="Testimoniale" />
    <div class="ui text container">
      @for (testimonial of testimonials(); track testimonial.questionId + '/' + testimonial.answerIndex) {
        <div class="ui segment" [lazyRow]="testimonial.questionId + '/' + testimonial.answerIndex">
          <own-testimonial *whenDrawn [testimonial]="testimonial" />
        </div>
      } @empty {
        @if (profile()) {
          <empty-state picture="conversations" title="Momentan nu ai niciun testimonial.">
            <p>
              Aici vei avea posibilitatea să selectezi testimonialele pe care le dorești afișate în profilul
              public.
            </p>
          </empty-state>
        }
      }
    </div>
  `,
  styles: `
    .segment {
      --row-height: 12rem;
    }
  `,
  imports: [BackBar, EmptyState, LazyRowDirective, OwnTestimonial, WhenDrawnDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorFeedbacksComponent {
  protected readonly profile = ownDoctorProfile();
  /**
   * The array is copied first because sort() reorders in place, which would change the array held
   * by the profile. Without a profile or feedbacks, the result is an empty list.
   */
  protected readonly testimonials = computed(() =>
    [...(this.profile()?.feedbacks ?? [])].sort((a, b) => Number(b.createdAt) - Number(a.createdAt)),
  );
}
