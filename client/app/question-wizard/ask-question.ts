/*
 * Opens one of two dialogs: the question wizard for signed-in users, or the request to sign in for
 * visitors. Both depend on the entry in `WizardContext`, and without one the outlet is closed at
 * once. After the first render, `open` shows the matching dialog and then opens its route in the
 * `modal` outlet. Hiding the wizard's dialog closes that outlet, but `canDeactivate` can refuse
 * and show the dialog again.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  inject,
  viewChild,
} from '@angular/core';
import { NeedToLoginComponent } from '@app/accounts/need-to-login';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { Loader } from '@app/kit/loader';
import { confirmation } from '@app/kit/modal/confirmation';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Accounts } from '@app/data/accounts';
import { AnalyticsService } from '@app/services/analytics.service';
import { FlowOutlets } from '@app/services/flow-outlets';
import { QuestionWizard } from './question-wizard';
import { NOT_SIGNED_IN, reportOpening } from './wizard-events';
import { WizardContext } from './wizard-context';

/** The dialog in which patients write and send a question. Visitors have to sign in first. */
@Component({
  selector: 'ask-question',
  template: `
    <kv-modal keepsText class="small flow" noActions [title]="title | i18n" (onModalHide)="leaveOutlet()">
      <modal-content id="askQuestionModalContent">
        @if (isSignedIn && context.isKnown()) {
          <question-wizard />
        } @else {
          <div class="wait"><div class="ui active loader"></div></div>
        }
      </modal-content>
    </kv-modal>
    @if (context.entry && !isSignedIn) {
      <need-to-login />
    }
  `,
  styles: `
    .wait {
      position: relative;
      height: 70dvh;
    }
  `,
  providers: [WizardContext],
  imports: [NeedToLoginComponent, TranslatePipe, Loader, QuestionWizard, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class AskQuestionComponent {
  private readonly analytics = inject(AnalyticsService);
  private readonly confirm = confirmation();
  private readonly translate = inject(TranslateService);
  private readonly outlets = inject(FlowOutlets);
  /**
   * Provided by this component, so each opening of the dialog starts with a context of its own,
   * which the wizard inside shares. It must stay above `title`, because fields are initialized in
   * order and `title` reads it.
   */
  protected readonly context = inject(WizardContext);
  readonly askQuestionModal = viewChild.required(KvModalComponent);
  /**
   * Undefined for visitors and while the loader is shown, because the template creates the wizard
   * only once the context is known.
   */
  private readonly wizard = viewChild(QuestionWizard);
  private readonly needToLogin = viewChild(NeedToLoginComponent);

  /** Not updated after a login. */
  protected readonly isSignedIn = !!inject(Accounts).userId();

  protected readonly title = this.context.entry?.isVideoMeeting
    ? 'Programează o consultație video'
    : 'Scrie întrebare';

  constructor() {
    // Both dialogs are view children, which can't be read before the first render.
    afterNextRender(() => void this.open());
    // Without an entry no dialog opens, so there is no closing to log.
    if (this.context.entry) inject(DestroyRef).onDestroy(() => this.analytics.log('CloseQuestionModal'));
  }

  private async open(): Promise<void> {
    const { entry } = this.context;
    if (!entry) return this.outlets.close('modal');
    if (this.isSignedIn) {
      this.askQuestionModal().show({ autofocus: false });
      await this.outlets.open('modal', entry.isVideoMeeting ? 'schedule-meeting' : 'write-question');
    } else {
      reportOpening(this.analytics, this.context, NOT_SIGNED_IN);
      // The assertion holds because the template shows this component under the same condition
      // that leads here: an entry and no signed-in user.
      this.needToLogin()!.showNeedToLoginModal();
      await this.outlets.open('modal', 'need-to-login');
    }
  }

  protected leaveOutlet(): void {
    const dialog = this.askQuestionModal();
    // Passed as a function, so that the outlet can ask for the present state: the dialog may be
    // visible again if the patient decided to stay.
    void this.outlets.close('modal', () => dialog.isActive());
  }

  /** Route guard: asks for confirmation if unfinished uploads would be lost. */
  async canDeactivate(): Promise<boolean> {
    // Without a wizard, the optional call gives undefined, and leaving needs no confirmation.
    if (!this.wizard()?.hasFilesToSend()) return true;
    const isLeaving = await this.confirm({
      title: this.translate.instant('Fișierele nu au ajuns încă la noi'),
      text: this.translate.instant('Dacă închizi acum, va trebui să le alegi din nou. Textul se păstrează.'),
      yes: this.translate.instant('Închide'),
      no: this.translate.instant('Așteaptă fișierele'),
    });
    // If leaving began with hiding the dialog, staying has to bring it back. Otherwise the route
    // would stay open with nothing visible.
    if (!isLeaving) this.askQuestionModal().show({ autofocus: false });
    return isLeaving;
  }
}
