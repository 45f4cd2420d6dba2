/*
 * Lays out the support page: the chat list beside the open chat, or beside a prompt to choose one.
 * The console provided here is shared with both children, so its `chatId` decides what this page
 * shows. On narrow screens the open chat covers the page and the list behind it is hidden.
 */
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  viewChild,
} from '@angular/core';
import { ChatList } from './chat-list';
import { OpenChat } from './open-chat';
import { SupportConsole } from './support-console';

@Component({
  selector: 'live-chat-admin-panel',
  template: `
    <h1 #heading tabindex="-1" class="visually-hidden">Asistență clienți</h1>
    <chat-list />
    @if (console.chatId()) {
      @for (chatId of [console.chatId()!]; track chatId) {
        <open-chat class="ui segment" [chatId]="chatId" />
      }
    } @else {
      <section class="ui segment nothing">
        <h2>Alege o conversație</h2>
      </section>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(20rem, 5fr) 11fr;
      gap: 1rem;
      height: max(20rem, 100dvh - var(--menu-height) - 8.5rem);
    }
    :host > * {
      min-width: 0;
      min-height: 0;
      margin: 0;
    }
    .nothing {
      display: grid;
      place-content: center;
    }
    @media (max-width: 767px) {
      :host {
        grid-template-columns: minmax(0, 1fr);
      }
      .nothing {
        display: none;
      }
      chat-list:has(+ open-chat) {
        visibility: hidden;
      }
      open-chat.ui.segment {
        position: fixed;
        inset: var(--menu-height) 0 0;
        z-index: 5;
        border-radius: 0;
      }
    }
  `,
  imports: [ChatList, OpenChat],
  providers: [SupportConsole],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class LiveChatAdminPanelComponent {
  protected readonly console = inject(SupportConsole);
  private readonly heading = viewChild.required<ElementRef<HTMLElement>>('heading');

  constructor() {
    // Focuses the heading if no element has the focus, usually after a chat closes.
    afterRenderEffect({
      read: () => {
        // The browser falls back to the body when the focused element is removed. If another
        // element is active, its focus is left alone.
        const isLost = !this.console.chatId() && document.activeElement === document.body;
        if (isLost) this.heading().nativeElement.focus();
      },
    });
  }
}
