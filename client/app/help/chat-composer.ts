import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  Injector,
  input,
  OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { isRefused } from '@app/data/connection-errors';
import { onFirstValue } from '@app/data/on-first-value';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { IconButton } from '@app/kit/icon-button';
import { Toasts } from '@app/kit/toast/toasts';
import { Drafts, keepDraft } from '@app/services/drafts';
import { dataFileChoice } from '@app/services/uploads/data-files';
import { MEGABYTE } from '@app/services/uploads/file-checks';
import type { PlatformError } from '@model/ddp/messages';
import type { Chat } from '@model/records/chat';
import { isChatFile } from '@model/rules/file-types';
import { ChatUploadComponent } from './chat-upload';

/** The pause in typing after which support agents see the user's unsent text. */
const TYPING_PAUSE_MS = 200;

const acceptedFiles = {
  isAccepted: ({ type }: File) => isChatFile(type),
  supported: 'imagini, clipuri video și documente PDF',
  largest: 10 * MEGABYTE,
  tooLarge: 'Fișierul selectat depășește limita de 10 MB!',
};

@Component({
  selector: 'chat-composer',
  templateUrl: './chat-composer.html',
  styleUrl: './chat-composer.css',
  imports: [IconButton, ChatUploadComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChatComposer implements OnInit {
  private readonly connection = inject(PlatformConnection);
  private readonly destroyRef = inject(DestroyRef);
  private readonly drafts = inject(Drafts);
  private readonly injector = inject(Injector);
  private readonly readFile = dataFileChoice(acceptedFiles);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly userId = inject(Accounts).userId;

  readonly chat = input.required<Chat>();
  readonly agentName = input<string>();
  readonly mayWrite = input.required<() => boolean>();
  /** Called after a message is stored. For files, the text is undefined. */
  readonly whenSent = input<(text?: string) => void>();

  private readonly field = viewChild.required<ElementRef<HTMLTextAreaElement>>('chatBar');
  private readonly upload = viewChild.required(ChatUploadComponent);
  protected readonly text = signal('');
  readonly waiting = signal<readonly string[]>([]);
  protected readonly isEmpty = computed(() => !this.text().trim());
  protected readonly draft = computed(() => ({
    text: [...this.waiting(), this.text()].filter(Boolean).join('\n'),
  }));
  private typing: ReturnType<typeof setTimeout> | undefined;
  /** Support agents have a draft for each chat, other users a single draft. */
  private readonly draftKey = computed(() =>
    this.chat().ownerId === this.userId() ? 'own-chat' : `chat:${this.chat()._id}`,
  );

  constructor() {
    keepDraft(this.draftKey, this.draft);
    this.destroyRef.onDestroy(() => clearTimeout(this.typing));
  }

  ngOnInit(): void {
    const restored = this.drafts.read<{ text: string }>(this.draftKey())?.text ?? '';
    this.text.set(restored);
    // The page may have been closed before the response: remove the user's latest message from the restored text.
    onFirstValue(
      () => {
        const latest = this.chat().messages?.findLast(({ userId }) => userId === this.userId());
        return `${restored}\n`.startsWith(`${latest?.text ?? ''}\n`) && latest?.text;
      },
      (sent) => this.text.update((text) => (text === restored ? text.slice(sent.length + 1) : text)),
      this.injector,
    );
  }

  protected onType(text: string): void {
    this.text.set(text);
    clearTimeout(this.typing);
    this.typing = setTimeout(() => this.shareUnsentText(text.trim()), TYPING_PAUSE_MS);
  }

  protected onEnterPress(event: Event): void {
    // Ignore Enter while it confirms a word in an input method, for example for Japanese. `isComposing` would also
    // ignore the "send" key of Android's keyboards.
    if ((event as KeyboardEvent).keyCode === 229) return;
    event.preventDefault();
    this.sendMessage();
  }

  protected sendMessage(): void {
    const text = this.text().trim();
    if (!text || !this.mayWrite()()) return;
    this.text.set('');
    // Clear the field now, because text typed before the next render would be added to the sent text.
    this.field().nativeElement.value = '';
    this.waiting.update((waiting) => [...waiting, text]);
    if (this.waiting().length === 1) void this.sendWaiting();
    clearTimeout(this.typing);
    this.shareUnsentText('');
  }

  protected async onFileChange(chooser: HTMLInputElement): Promise<void> {
    const file = await this.readFile(chooser);
    if (file) this.upload().open(this.chat()._id, file, this.agentName());
  }

  /** Sends the messages in order. After an error, unsent messages return to the text field. */
  private async sendWaiting(): Promise<void> {
    const { _id } = this.chat();
    const [key, agentName] = [this.draftKey(), this.agentName()];
    try {
      for (let text = this.waiting()[0]; text; text = this.waiting()[0]) {
        await this.connection.call('createMessage', _id, text, agentName);
        this.waiting.update((waiting) => waiting.slice(1));
        this.whenSent()?.(text);
      }
    } catch (error) {
      const { reason } = error as PlatformError;
      const text = 'A aparut o eroare neprevăzută la trimiterea mesajului!';
      this.toasts.error(this.translate.instant(isRefused(error) ? text : reason!));
      this.text.set(this.draft().text);
      this.waiting.set([]);
    }
    // Save the draft here, because a destroyed component no longer saves it automatically.
    if (this.destroyRef.destroyed) this.drafts.write(key, this.draft());
  }

  private shareUnsentText(text: string): void {
    const { _id, ownerId, closed } = this.chat();
    if (!closed && ownerId === this.userId())
      this.connection.callUnlessImpersonating('userIsTyping', _id, text);
  }
}
