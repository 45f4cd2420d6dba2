/*
 * Extends the shared how-it-works dialog with a price list of medical tests and their
 * interpretations. The constructor subscribes to the tests, a live query follows the collection,
 * and medicalTests turns each test into a name with priced interpretations. The prices start from
 * the inherited priceSettings, so showModal() also refreshes this list.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { BilingualPipe } from '@app/pipes/bilingual.pipe';
import { liveQuery } from '@app/data/collection';
import { MedicalTests } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import type { InterpretationType } from '@model/records/medical-test';
import { SupportedInterpretationTypes } from '@model/tables/interpretations';
import { DEFAULT_LAB_TEST_RESPONSE_TIME_HOURS } from '@model/tables/limits';
import { DialogStep } from './dialog-step';
import { HowItWorksBase } from './how-it-works-base';
import { HowItWorksDialog } from './how-it-works-dialog';
import { interpretationsOf, priceText } from './test-prices';
import { ValueTable } from './value-table';

/**
 * The .stacked rules turn rows and cells into blocks, which puts the cells of a row under each
 * other.
 */
@Component({
  selector: 'how-it-works-interpret-medical-test',
  templateUrl: './how-it-works-interpret-medical-test.html',
  styleUrl: './ruled-table.css',
  styles: `
    tbody td {
      width: auto;
    }
    value-table {
      margin-top: 1rem;
    }
    .stacked :is(tr, th, td) {
      display: block;
    }
    .stacked tr {
      padding: 0.5rem 0;
    }
    .stacked :is(th, td) {
      padding: 0;
    }
    .stacked td {
      color: var(--muted);
    }
  `,
  imports: [TranslatePipe, BilingualPipe, DialogStep, HowItWorksDialog, ValueTable],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HowItWorksInterpretMedicalTestComponent extends HowItWorksBase {
  protected readonly isMobile = inject(BreakpointService).isMobile;

  protected readonly responseTime = DEFAULT_LAB_TEST_RESPONSE_TIME_HOURS;
  protected readonly allInterpretationTypes = SupportedInterpretationTypes;

  private readonly catalogue = liveQuery(MedicalTests);
  /**
   * A missing interpretation keeps its place in the array instead of being filtered out, so the
   * others don't shift position. The list is empty until tests arrive.
   */
  protected readonly medicalTests = computed(() =>
    this.catalogue().map((test) => ({
      name: test.name,
      interpretations: interpretationsOf(test).map(
        (type) =>
          type && {
            name: type.name,
            price: this.priceText(this.priceSettings().basePrice, type.price),
          },
      ),
    })),
  );

  constructor() {
    super();
    // Called in the constructor, where an injection context is available.
    subscribeTo('medical-tests');
  }

  /**
   * The call inside goes to the imported function of the same name, not back to this method. The
   * wrapper fills in the language and makes the function usable from the template.
   */
  protected priceText(lei: number, added?: InterpretationType['price']): string {
    return priceText(lei, this.translate.isDefaultLang, added);
  }
}
