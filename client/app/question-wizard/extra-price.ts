/*
 * Builds the price label of an extra as a signal, so that the text follows the pricing in the
 * wizard's context.
 */
import { computed, inject, Signal } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { freeUntil } from '@model/rules/price-lines';
import { homeDay } from '@model/rules/time-zones';
import { ExtraItem, extraOf } from '@model/tables/extras';
import { WizardContext } from './wizard-context';

/** Returns "+10 lei", or "+0 lei (gratuit până la 31.12.2026)", or "" if the price includes extras. */
export function extraPrice(item: ExtraItem): Signal<string> {
  // Injected outside `computed`, so `extraPrice` has to be called in an injection context, such as
  // a field initializer.
  const context = inject(WizardContext);
  const translate = inject(TranslateService);
  return computed(() => {
    if (context.includesExtras()) return '';
    const day = freeUntil(item, context.pricing());
    if (!day) return `+${extraOf(item).price} lei`;
    return `+0 lei (${translate.instant('gratuit până la')} ${homeDay(day)})`;
  });
}
