import { CanDeactivateFn } from '@angular/router';

/** A screen that can prevent the user from leaving, for example because of unsaved changes. */
export interface PendingChanges {
  canDeactivate(): boolean | Promise<boolean>;
  /** Called after `canDeactivate` has returned false. Returns true to let the user leave. */
  switchState?(isEditing: false): boolean;
}

/** `screen` is null if the user leaves before the component has been created. */
export const pendingChangesGuard: CanDeactivateFn<PendingChanges | null> = async (screen) =>
  !screen || (await screen.canDeactivate()) || (screen.switchState?.(false) ?? false);
