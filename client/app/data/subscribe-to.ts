import { computed, DestroyRef, effect, inject, Signal, signal, untracked } from '@angular/core';
import type { PublicationName, Publications } from '@model/contract/contract';
import { isEqual } from '@model/ddp/ejson';
import { whenLookupsEnd } from './exactly-once';
import { PlatformConnection, Subscription } from './platform-connection';

/** Arguments of which some may not be known yet. */
export type AwaitedArgs<Args extends unknown[]> = { [At in keyof Args]: Args[At] | undefined };

/** The arguments once all of them are known. */
export const whenKnown = <Args extends unknown[]>(args: AwaitedArgs<Args> | null): Args | null =>
  args?.includes(undefined) ? null : (args as Args | null);

/**
 * Subscribes for as long as the calling component lives. The arguments are followed, and nothing is asked for while they
 * are null, or one of them is undefined. After a change the old records stay until the new ones are here, unless they
 * were another `list`: then they go first, so that what is here once it is ready belongs to it. A refused subscription is
 * asked for again after each login and on each new connection.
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
  const stopAllBut = (kept: number) => held.splice(0, held.length - kept).forEach(({ stop }) => stop());
  const leave = () => {
    const left = held.splice(0);
    whenLookupsEnd(() => left.forEach(({ stop }) => stop()));
  };

  const latest = computed(() => whenKnown<Parameters<Publications[N]>>(args()), { equal: isEqual });

  let former: unknown;
  effect(() => {
    const wanted = latest();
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
    if (current()?.ready() || current()?.isRefused()) stopAllBut(1);
  });
  inject(DestroyRef).onDestroy(leave);

  return {
    ready: computed(() => current()?.ready() ?? false),
    isRefused: computed(() => current()?.isRefused() ?? false),
  };
}
