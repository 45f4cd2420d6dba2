import { ChangeDetectionStrategy, Component } from '@angular/core';

/** Used in the profile page's outlet while that page shows its own overview. */
@Component({ selector: 'empty', template: '', changeDetection: ChangeDetectionStrategy.OnPush })
export class EmptyComponent {}
