import { ChangeDetectionStrategy, Component } from '@angular/core';

/** An empty screen for the profile page's router outlet, while the page shows its own overview. */
@Component({ selector: 'empty', template: '', changeDetection: ChangeDetectionStrategy.OnPush })
export class EmptyComponent {}
