import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { safeLocalStorage } from '@app/data/browser-storage';
import { Toasts } from '@app/kit/toast/toasts';
import { featureFlag } from '@app/services/feature-flag';
import { navigateWhen } from '@app/services/navigate-when';

/** Where this device keeps the name that its agent signs with. */
const PROFILE_KEY = 'chat:profile';
/** In the address: no chat is open. */
const NONE = 'all';

/** What the agents' list and the open chat share: the address, which says what is shown, and the agent's name. */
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

  readonly agentName = signal(safeLocalStorage.get(PROFILE_KEY) ?? '');
  private readonly isOn = featureFlag('supportChatFlag');

  private readonly filters = computed(() =>
    this.query()
      .keys.map((key) => `${key}=${this.query().get(key)}`)
      .join('&'),
  );
  /** The note on a chat's owner stays open from chat to chat, until the agent goes back to the list or to another one. */
  readonly sidebarOn = linkedSignal({ source: this.filters, computation: () => false });

  constructor() {
    const address = computed(() => ({ chatId: this.chatId(), query: this.filters() }));
    // Who looks for something else leaves the chat; who follows a link to a chat gets there.
    const isLeaving = linkedSignal<ReturnType<typeof address>, boolean>({
      source: address,
      computation: (now, before) =>
        !!now.chatId && now.chatId === before?.source.chatId && now.query !== before.source.query,
    });
    navigateWhen(isLeaving, () => this.show({}, true));
  }

  /** The list, with these changes to its filters, and no chat. */
  show(queryParams: Params = {}, replaceUrl = false): void {
    this.sidebarOn.set(false);
    void this.router.navigate(['/control-panel/support-chat', NONE], {
      queryParams,
      queryParamsHandling: 'merge',
      replaceUrl,
    });
  }

  setAgentName(name: string): void {
    safeLocalStorage.set(PROFILE_KEY, name);
    this.agentName.set(name);
  }

  /** Tells the agent why nothing can be written now, if so. */
  readonly mayWrite = (): boolean => {
    const obstacle =
      this.isOn() === false
        ? 'Nu poți scrie mesaje cât timp chat-ul este dezactivat!!'
        : !this.agentName() && 'Trebuie să setezi un nume de profil!';
    if (obstacle) this.toasts.error(obstacle);
    return !obstacle;
  };
}
