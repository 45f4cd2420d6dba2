/*
 * Gives the help pages shared access to the support chat flag and to the user's own chat. Both
 * functions inject services, so call them from a constructor or a field initializer.
 */
import { computed, inject, Signal } from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { Chats } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { featureFlag } from '@app/services/feature-flag';
import { navigateWhen } from '@app/services/navigate-when';
import type { Chat } from '@model/records/chat';
import { currentChatOf } from '@model/rules/support-chats';

/** Returns the feature flag for the support chat. If the flag is off, opens the profile. */
export function requireSupportChat(): Signal<boolean | undefined> {
  const router = inject(Router);
  const isOn = featureFlag('supportChatFlag');
  // Only false redirects. An undefined flag leaves the user on the page.
  navigateWhen(
    () => isOn() === false && '/profile/overview',
    (address) => router.navigateByUrl(address, { replaceUrl: true }),
  );
  return isOn;
}

export function ownChat(): { readonly record: Signal<Chat | undefined>; readonly isKnown: Signal<boolean> } {
  const { userId } = inject(Accounts);
  const { ready } = subscribeTo('currentChat');
  const record = computed(() => currentChatOf(Chats.all(), userId()));
  // A chat already in the collection counts as known at once. Without one, the answer has to wait
  // until the subscription is ready.
  return { record, isKnown: computed(() => !!record() || ready()) };
}
