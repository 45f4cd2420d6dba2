import { CanDeactivateFn } from '@angular/router';

/** A screen that may hold the user back. */
export interface PendingChanges {
  canDeactivate(): boolean | Promise<boolean>;
  /** Asked when the user can't leave: shows why, and says whether they may leave after all. */
  switchState?(isEditing: false): boolean;
}

/** A screen that people leave before it is drawn is null. */
export const pendingChangesGuard: CanDeactivateFn<PendingChanges | null> = async (screen) =>
  !screen || (await screen.canDeactivate()) || (screen.switchState?.(false) ?? false);
