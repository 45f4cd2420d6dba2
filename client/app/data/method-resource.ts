import {
  computed,
  DestroyRef,
  effect,
  inject,
  Injector,
  runInInjectionContext,
  Signal,
  signal,
  untracked,
} from '@angular/core';
import type { MethodName, Methods } from '@model/contract/contract';
import { isEqual, stringify } from '@model/ddp/ejson';
import { isTemporary, RETRIES_BEFORE_FAILURE, retryDelay } from './connection-errors';
import { PlatformConnection } from './platform-connection';
import { AwaitedArgs, whenKnown } from './subscribe-to';

export interface MethodResource<T> {
  /** Undefined until the first result for the current arguments. Keeps the old value during a reload. */
  readonly value: Signal<T | undefined>;
  readonly isLoading: Signal<boolean>;
  /** True after three temporary errors, or after any other error. Later retries may still succeed. */
  readonly hasFailed: Signal<boolean>;
  /** Resolves when the result or the failure is shown. Never rejects. */
  reload(): Promise<void>;
}

type AnswerTo<N extends MethodName> = MethodResource<Awaited<ReturnType<Methods[N]>>>;

interface State<T> {
  args: unknown[];
  value?: T;
  phase: 'loading' | 'done' | 'failed';
}

/**
 * Calls a method of the server, and repeats the call when the arguments or the signal `reloadOn` change.
 * Waits while the arguments are null or one of them is undefined.
 */
export function methodResource<N extends MethodName>(
  name: N,
  args: () => AwaitedArgs<Parameters<Methods[N]>> | null = () => [] as unknown as Parameters<Methods[N]>,
  { reloadOn }: { reloadOn?: Signal<unknown> } = {},
): AnswerTo<N> {
  type Value = Awaited<ReturnType<Methods[N]>>;
  const connection = inject(PlatformConnection);
  const destroyRef = inject(DestroyRef);
  const wanted = computed(() => whenKnown<Parameters<Methods[N]>>(args()), { equal: isEqual });
  const state = signal<State<Value> | undefined>(undefined);

  let latest = 0;
  /** Set after an error, until the next request. Repeats the request at once. */
  let repeat: (() => void) | undefined;

  const ask = async (retries = 0): Promise<void> => {
    const request = ++latest;
    repeat = undefined;
    const asked = wanted();
    if (!asked) return state.set(undefined);
    const earlier = state();
    const value = earlier && isEqual(earlier.args, asked) ? earlier.value : undefined;
    const isInBackground = retries > RETRIES_BEFORE_FAILURE;
    if (!isInBackground) state.set({ args: asked, value, phase: 'loading' });
    try {
      const answer = (await connection.call(name, ...asked)) as Value;
      if (request === latest) state.set({ args: asked, value: answer, phase: 'done' });
    } catch (error) {
      if (request !== latest) return;
      const repeated = new Promise<void>((resolve) => {
        const again = (count = 0) =>
          resolve(request === latest && !destroyRef.destroyed ? ask(count) : undefined);
        repeat = again;
        if (isTemporary(error)) setTimeout(() => again(retries + 1), retryDelay(retries));
      });
      if (isTemporary(error) && retries < RETRIES_BEFORE_FAILURE) await repeated;
      else state.set({ args: asked, value, phase: 'failed' });
    }
  };
  effect(() => {
    wanted();
    reloadOn?.();
    void untracked(ask);
  });
  effect(() => {
    // After a silence, the server may respond again on the same connection, without a new session.
    const isConnected = connection.session() && connection.status() === 'connected';
    if (isConnected) untracked(() => repeat?.());
  });

  const current = computed(() => {
    const known = state();
    return known && isEqual(known.args, wanted()) ? known : undefined;
  });
  return {
    value: computed(() => current()?.value),
    isLoading: computed(() => !!wanted() && (current()?.phase ?? 'loading') === 'loading'),
    hasFailed: computed(() => current()?.phase === 'failed'),
    reload: () => ask(),
  };
}

/**
 * Creates a function that returns one shared `methodResource` for equal arguments.
 *
 *     private readonly names = methodResources('getName');
 *     protected readonly name = computed(() => this.names(this.doctorId()).value());
 */
export function methodResources<N extends MethodName>(
  name: N,
): (...args: Parameters<Methods[N]>) => AnswerTo<N> {
  const injector = inject(Injector);
  const answers = new Map<string, AnswerTo<N>>();
  return (...args) => {
    const key = stringify(args);
    const known = answers.get(key);
    if (known) return known;
    // `untracked`, because the first caller may be a computed signal.
    const answer = untracked(() => runInInjectionContext(injector, () => methodResource(name, () => args)));
    answers.set(key, answer);
    return answer;
  };
}
