/*
 * Shows the help questions for the reader's role and leads into the support chat. The first known
 * state of the reader's own chat decides the route: an existing chat redirects to the chat page,
 * otherwise the reader stays and can start one with createChat. That action finds or creates the
 * chat, notifies the agent and then moves to the chat page. The questions come from a settings
 * record that the page subscribes to.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { liveRecord } from '@app/data/collection';
import { Settings } from '@app/data/collections';
import { onFirstValue } from '@app/data/on-first-value';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { KvAccordionComponent, KvAccordionItemComponent } from '@app/kit/accordion/accordion';
import { BackBar } from '@app/kit/back-bar';
import { BusyDirective } from '@app/kit/busy';
import { navigateWhen } from '@app/services/navigate-when';
import { errorReasonToast, userAction } from '@app/services/user-action';
import type { FaqSettings } from '@model/records/settings-record';
import { settings } from '@model/tables/limits';
import { ownChat, requireSupportChat } from './own-chat';

@Component({
  selector: 'faq',
  templateUrl: './faq.html',
  styles: `
    .answer {
      white-space: pre-line;
    }
    .agents {
      text-align: center;
    }
    .bottom-bar + p {
      margin-top: 0.75rem;
    }
  `,
  imports: [BackBar, BusyDirective, KvAccordionComponent, KvAccordionItemComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class FAQComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);
  private readonly translate = inject(TranslateService);

  protected readonly isOn = requireSupportChat();
  private readonly chat = ownChat();
  /** Set once, so that a chat started later doesn't redirect the reader. */
  protected readonly hasChat = signal<boolean | undefined>(undefined);

  private readonly subscription = subscribeTo('settingsByName', () => [settings.FAQ_SETTINGS]);
  private readonly settings = liveRecord(Settings, ({ name }) => name === settings.FAQ_SETTINGS);
  protected readonly qaList = computed(() => {
    // Before the record arrives both lists are undefined, and the result below is an empty list.
    const { patient, doctor } = (this.settings() as FaqSettings | undefined) ?? {};
    // Any role other than patient gets the doctor list, and so does a role that isn't loaded yet.
    return (this.accounts.role() === 'patient' ? patient : doctor) ?? [];
  });
  /**
   * Waiting for the role as well as the settings matters, because a patient whose role is still
   * unknown would be given the doctor list.
   */
  protected readonly isReady = computed(() => !!this.accounts.role() && this.subscription.ready());

  constructor() {
    // Until the chat state is known, hasChat stays undefined, which is different from false:
    // undefined means that nothing is decided yet.
    onFirstValue(this.chat.isKnown, () => this.hasChat.set(!!this.chat.record()));
    // Replacing the history entry keeps Back from returning here and being redirected again. The
    // query is preserved because the chat page reads baseId from it for its back link.
    navigateWhen(
      () => this.hasChat() && ['/help/chat'],
      (address) => this.router.navigate(address, { queryParamsHandling: 'preserve', replaceUrl: true }),
    );
  }

  protected readonly createChat = userAction(
    async () => {
      // After a failed attempt, the chat may already exist.
      const known = this.chat.record()?.members?.find((id) => id !== this.accounts.userId());
      // The member who isn't the user is the agent: for user u1 and members u1 and a7, known is
      // a7. A retry then skips createChat and only sends the notification again.
      const agentId = known ?? (await this.connection.call('createChat'));
      const { patientProfile, doctorProfile } = this.accounts.user() ?? {};
      // The type also goes into the link that the agent receives. A user without a patient profile
      // counts as a doctor.
      const type = patientProfile ? 'patient' : 'doctor';
      const { firstName, lastName } = patientProfile ?? doctorProfile ?? {};
      await this.connection.call(
        'sendPlatformNotification',
        agentId,
        `Chat nou ${patientProfile ? 'pacient' : 'doctor'}: ${firstName} ${lastName}`,
        `/control-panel/support-chat/all?type=${type}&closed=false`,
        { app: true },
      );
      // Reached only after both calls succeed. If the notification fails, the user stays on this
      // page although the chat exists, which is the case that the lookup of known handles on the
      // next try.
      return () => this.router.navigateByUrl('/help/chat', { replaceUrl: true });
    },
    errorReasonToast(() => this.translate.instant('Eroare contact suport!'), { timeOut: 0 }),
  );
}
