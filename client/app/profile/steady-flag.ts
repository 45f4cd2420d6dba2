import { Signal } from '@angular/core';
import { lastKnown } from '@app/frame/last-known';
import { featureFlag } from '@app/services/feature-flag';

/** A feature switch whose state at the last visit stands until the present one is known: no entry moves. */
export const steadyFlag = (publication: Parameters<typeof featureFlag>[0]): Signal<boolean> =>
  lastKnown(publication, featureFlag(publication));
