import { CanDeactivateFn } from '@angular/router';

/** A screen that may hold the user back. */
export interface PendingChanges {
  canDeactivate(): boolean | Promise<boolean>;
  /** Asked when the user can't leave: shows why, and says whether they may leave after all. */
  switchState?(isEditing: false): boolean;
}

export const pendingChangesGuard: CanDeactivateFn<PendingChanges> = async (screen) =>
  (await screen.canDeactivate()) || (screen.switchState?.(false) ?? false);
