/*
 * Keeps a server subscription in step with reactive arguments and ends it with the calling
 * component. One effect subscribes when the arguments change and queues the subscription, oldest
 * first; a second ends the older ones once the newest is ready or refused. Must be called in an
 * injection context.
 */
import { computed, DestroyRef, effect, inject, Signal, signal, untracked } from '@angular/core';
import type { PublicationName, Publications } from '@model/contract/contract';
import { isEqual } from '@model/ddp/ejson';
import { whenSavesEnd } from './exactly-once';
import { PlatformConnection, Subscription } from './platform-connection';

export type AwaitedArgs<Args extends unknown[]> = { [At in keyof Args]: Args[At] | undefined };

/**
 * Only undefined counts as unknown: `['a', null]` passes unchanged.
 */
export const whenKnown = <Args extends unknown[]>(args: AwaitedArgs<Args> | null): Args | null =>
  args?.includes(undefined) ? null : (args as Args | null);

/**
 * Subscribes until the calling component is destroyed. Waits while the arguments are null or one of them is undefined.
 * With new arguments, the old subscription ends after the response to the new one, or immediately if `list` changes.
 */
export function subscribeTo<N extends PublicationName>(
  name: N,
  args: () => AwaitedArgs<Parameters<Publications[N]>> | null = () =>
    [] as unknown as Parameters<Publications[N]>,
  { list = () => undefined }: { list?: () => unknown } = {},
): { readonly ready: Signal<boolean>; readonly isRefused: Signal<boolean> } {
  const connection = inject(PlatformConnection);
  const current = signal<Subscription | undefined>(undefined);
  const held: Subscription[] = [];
  // Cuts from the front, so the newest `kept` remain. If fewer are held, the negative count
  // removes nothing.
  const stopAllBut = (kept: number) => held.splice(0, held.length - kept).forEach(({ stop }) => stop());
  const leave = () => {
    // Empty the queue now, so that a subscription added before the saves end isn't stopped with
    // these.
    const left = held.splice(0);
    whenSavesEnd(() => left.forEach(({ stop }) => stop()));
  };

  // A new array with equal contents doesn't subscribe again.
  const latest = computed(() => whenKnown<Parameters<Publications[N]>>(args()), { equal: isEqual });

  let former: unknown;
  effect(() => {
    const wanted = latest();
    // Signals read by `list` or `subscribe` must not restart this effect.
    untracked(() => {
      const now = list();
      if (!isEqual(now, former)) stopAllBut(0);
      former = now;
      const next = wanted ? connection.subscribe(name, ...wanted) : undefined;
      if (next) held.push(next);
      else leave();
      current.set(next);
    });
  });
  effect(() => {
    if (current()?.ready() || current()?.isRefused()) untracked(() => stopAllBut(1));
  });
  inject(DestroyRef).onDestroy(leave);

  return {
    ready: computed(() => current()?.ready() ?? false),
    isRefused: computed(() => current()?.isRefused() ?? false),
  };
}
