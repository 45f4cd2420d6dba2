import {
  computed,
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
import { PlatformConnection } from './platform-connection';
import { AwaitedArgs, whenKnown } from './subscribe-to';

/** What the platform answers to a question about these arguments. */
export interface MethodResource<T> {
  /** Undefined until the answer is here. Other arguments make it undefined again, asking anew doesn't. */
  readonly value: Signal<T | undefined>;
  readonly isLoading: Signal<boolean>;
  /** The platform refused, or could not be reached. The next connection asks again by itself. */
  readonly hasFailed: Signal<boolean>;
  /** Asks anew. Resolves when the answer is here, or has failed to come. */
  reload(): Promise<void>;
}

type AnswerTo<N extends MethodName> = MethodResource<Awaited<ReturnType<Methods[N]>>>;

interface State<T> {
  args: unknown[];
  value?: T;
  phase: 'loading' | 'done' | 'failed';
}

/**
 * Asks the platform for as long as the calling component lives. The arguments are followed, and nothing is asked for
 * while they are null, or one of them is undefined; a late answer to former ones is dropped.
 *
 *     protected readonly fees = methodResource('getFees', () => [this.doctorId()]);
 *
 * What hangs on more than its arguments is asked anew with each change of `anewWith`.
 */
export function methodResource<N extends MethodName>(
  name: N,
  args: () => AwaitedArgs<Parameters<Methods[N]>> | null = () => [] as unknown as Parameters<Methods[N]>,
  { anewWith }: { anewWith?: Signal<unknown> } = {},
): AnswerTo<N> {
  type Value = Awaited<ReturnType<Methods[N]>>;
  const connection = inject(PlatformConnection);
  const wanted = computed(() => whenKnown<Parameters<Methods[N]>>(args()), { equal: isEqual });
  const state = signal<State<Value> | undefined>(undefined);

  const ask = async () => {
    const asked = untracked(wanted);
    if (!asked) return state.set(undefined);
    const earlier = untracked(state);
    const value = earlier && isEqual(earlier.args, asked) ? earlier.value : undefined;
    const current: State<Value> = { args: asked, value, phase: 'loading' };
    state.set(current);
    const enter = (next: Partial<State<Value>>) => {
      if (untracked(state) === current) state.set({ ...current, ...next });
    };
    await connection.call(name, ...asked).then(
      (answer) => enter({ value: answer as Value, phase: 'done' }),
      (error: unknown) => {
        console.warn(`${name} failed`, error);
        enter({ phase: 'failed' });
      },
    );
  };
  effect(() => {
    wanted();
    anewWith?.();
    void untracked(ask);
  });
  effect(() => {
    if (connection.session() && untracked(state)?.phase === 'failed') void untracked(ask);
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
    reload: ask,
  };
}

/**
 * Asks many questions of one kind, each once, however often its answer is wanted.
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
    // A computed signal may be the first to want it.
    const answer = untracked(() => runInInjectionContext(injector, () => methodResource(name, () => args)));
    answers.set(key, answer);
    return answer;
  };
}
