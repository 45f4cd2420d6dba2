/*
 * Offers the first available doctor of the specialty held in `DynamicDoctorService`. The response
 * time follows from that specialty and decides whether the page is closed, which changes the
 * subtitle and is passed on to the shared pane. The page makes no sense without a specialty, so it
 * then redirects to the overview.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { Router } from '@angular/router';
import { HowItWorksDynamicDoctorComponent } from '@app/how-it-works/how-it-works-dynamic-doctor';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { DynamicDoctorService } from '@app/services/dynamic-doctor.service';
import { navigateWhen } from '@app/services/navigate-when';
import { dynamicDoctor } from '@model/tables/pseudo-doctors';
import { defaultResponseTime, dynamicResponseTime } from '@app/services/dynamic-response-time';
import { PseudoDoctorPane } from './pseudo-doctor-pane';

@Component({
  selector: 'dynamic-doctor',
  template: `
    @let time = (responseTime() ?? defaultResponseTime | i18n) + ' ' + ('(cel mai rapid)' | i18n);
    <pseudo-doctor-pane
      [doctor]="doctor"
      [isClosed]="isClosed()"
      [subtitle]="
        (isClosed()
          ? 'Momentan, această specialitate nu are un prim doctor disponibil. Alege un doctor din listă.'
          : 'Vei primi un răspuns de la primul doctor disponibil'
        ) | i18n
      "
      [askLabel]="'Scrie întrebare' | i18n"
      [responseTime]="time"
      [question]="'Cum poți să obții un răspuns rapid' | i18n"
      [howItWorks]="howItWorks"
      [wizardQuery]="wizardQuery"
    >
      <p>{{ 'Dacă dorești un răspuns cât mai rapid, selectează această opțiune.' | i18n }}</p>
      <p>
        {{
          'Kelvora îți va trimite întrebarea către mai mulți doctori din această specialitate și vei primi răspuns de la primul disponibil.'
            | i18n
        }}
      </p>
    </pseudo-doctor-pane>
    <how-it-works-dynamic #howItWorks [selectedDoctor]="doctor._id" [responseTime]="time" />
  `,
  imports: [TranslatePipe, HowItWorksDynamicDoctorComponent, PseudoDoctorPane],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DynamicDoctorComponent {
  protected readonly doctor = dynamicDoctor;
  /**
   * This is the service's own signal, so a specialty set elsewhere updates the page.
   */
  private readonly specialty = inject(DynamicDoctorService).specialty;
  protected readonly responseTime = dynamicResponseTime(this.specialty);
  /**
   * Only null means closed. While the time is undefined, the page stays open and the template
   * shows `defaultResponseTime`, so replacing `===` with a check for falsy values would show the
   * page as closed too early.
   */
  protected readonly isClosed = computed(() => this.responseTime() === null);
  protected readonly defaultResponseTime = defaultResponseTime;
  /** Null removes a query parameter from the URL. */
  protected readonly wizardQuery = { free: null, myDoctor: null };

  constructor() {
    const router = inject(Router);
    // Evaluates to `false` while there is a specialty, and to the overview's address once it is
    // missing, even if that happens after the page has opened.
    navigateWhen(
      () => !this.specialty() && '/doctors/overview',
      // Replace this page in the history, so that "back" doesn't redirect again.
      (address) => router.navigateByUrl(address, { replaceUrl: true }),
    );
  }
}
