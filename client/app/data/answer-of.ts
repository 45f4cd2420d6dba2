import { computed, effect, inject, Signal, signal, untracked } from '@angular/core';
import type { MethodName, Methods } from '@model/contract/contract';
import { isEqual } from '@model/ddp/ejson';
import { PlatformConnection } from './platform-connection';

/** What the platform answers to a question about these arguments. */
export interface Answer<T> {
  /** Undefined until the answer is here. Other arguments make it undefined again, asking anew doesn't. */
  readonly value: Signal<T | undefined>;
  readonly isLoading: Signal<boolean>;
  /** The platform refused, or could not be reached. The next connection asks again by itself. */
  readonly hasFailed: Signal<boolean>;
  /** Asks anew. */
  ask(): void;
}

interface State<T> {
  args: unknown[];
  value?: T;
  phase: 'loading' | 'done' | 'failed';
}

/**
 * Asks the platform for as long as the calling component lives. The arguments are followed, and nothing is asked for
 * while they are null; a late answer to former ones is dropped.
 *
 *     protected readonly fees = answerOf('getFees', () => [this.doctorId()]);
 */
export function answerOf<N extends MethodName>(
  name: N,
  args: () => Parameters<Methods[N]> | null = () => [] as unknown as Parameters<Methods[N]>,
): Answer<Awaited<ReturnType<Methods[N]>>> {
  type Value = Awaited<ReturnType<Methods[N]>>;
  const connection = inject(PlatformConnection);
  const wanted = computed(args, { equal: isEqual });
  const state = signal<State<Value> | undefined>(undefined);

  const ask = () => {
    const asked = untracked(wanted);
    if (!asked) return state.set(undefined);
    const earlier = untracked(state);
    const value = earlier && isEqual(earlier.args, asked) ? earlier.value : undefined;
    const current: State<Value> = { args: asked, value, phase: 'loading' };
    state.set(current);
    const enter = (next: Partial<State<Value>>) => {
      if (untracked(state) === current) state.set({ ...current, ...next });
    };
    connection.call(name, ...asked).then(
      (answer) => enter({ value: answer as Value, phase: 'done' }),
      (error: unknown) => {
        console.warn(`${name} failed`, error);
        enter({ phase: 'failed' });
      },
    );
  };
  effect(() => {
    wanted();
    untracked(ask);
  });
  effect(() => {
    if (connection.session() && untracked(state)?.phase === 'failed') untracked(ask);
  });

  /** An answer to arguments that are no longer wanted is none, even before the next question is out. */
  const current = computed(() => {
    const known = state();
    return known && isEqual(known.args, wanted()) ? known : undefined;
  });
  return {
    value: computed(() => current()?.value),
    isLoading: computed(() => !!wanted() && (current()?.phase ?? 'loading') === 'loading'),
    hasFailed: computed(() => current()?.phase === 'failed'),
    ask,
  };
}
