import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { safeLocalStorage } from '@app/data/browser-storage';
import { Toasts } from '@app/kit/toast/toasts';
import { featureFlag } from '@app/services/feature-flag';
import { navigateWhen } from '@app/services/navigate-when';

const AGENT_NAME_KEY = 'chat:profile';
/** Replaces the chat's id in the URL while no chat is open. */
const NONE = 'all';

/** The state that the list of support chats and the open chat share. */
@Injectable()
export class SupportConsole {
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly toasts = inject(Toasts);
  private readonly params = toSignal(this.route.paramMap, { requireSync: true });
  private readonly query = toSignal(this.route.queryParamMap, { requireSync: true });

  readonly chatId = computed(() => {
    const chatId = this.params().get('chatId');
    return chatId === NONE ? undefined : (chatId ?? undefined);
  });
  readonly ownerType = computed(() => this.query().get('type') || 'patient');
  readonly closed = computed(() => this.query().get('closed') === 'true');

  readonly agentName = signal(safeLocalStorage.get(AGENT_NAME_KEY) ?? '');
  private readonly isOn = featureFlag('supportChatFlag');

  private readonly filters = computed(() =>
    this.query()
      .keys.map((key) => `${key}=${this.query().get(key)}`)
      .join('&'),
  );
  readonly sidebarOn = linkedSignal({ source: this.filters, computation: () => false });

  constructor() {
    const address = computed(() => ({ chatId: this.chatId(), query: this.filters() }));
    const isLeaving = linkedSignal<ReturnType<typeof address>, boolean>({
      source: address,
      computation: (now, before) =>
        !!now.chatId && now.chatId === before?.source.chatId && now.query !== before.source.query,
    });
    navigateWhen(isLeaving, () => this.show({}, true));
  }

  /** Closes the open chat, and changes the filters of the chat list. */
  show(queryParams: Params = {}, replaceUrl = false): void {
    this.sidebarOn.set(false);
    void this.router.navigate(['/control-panel/support-chat', NONE], {
      queryParams,
      queryParamsHandling: 'merge',
      replaceUrl,
    });
  }

  setAgentName(name: string): void {
    safeLocalStorage.set(AGENT_NAME_KEY, name);
    this.agentName.set(name);
  }

  /** Returns true if the support agent can write. Otherwise, a toast shows the reason. */
  readonly mayWrite = (): boolean => {
    const obstacle =
      this.isOn() === false
        ? 'Nu poți scrie mesaje cât timp chat-ul este dezactivat!!'
        : !this.agentName() && 'Trebuie să setezi un nume de profil!';
    if (obstacle) this.toasts.error(obstacle);
    return !obstacle;
  };
}
