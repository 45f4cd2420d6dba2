import { afterNextRender, ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Loader } from '@app/kit/loader';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Accounts } from '@app/data/accounts';
import { AnalyticsService } from '@app/services/analytics.service';
import { closeOnBack } from '@app/services/close-on-back';
import { FlowOutlets } from '@app/services/flow-outlets';
import { QuestionWizard } from './question-wizard';
import { NOT_SIGNED_IN, tellOpening } from './wizard-events';
import { WizardTarget } from './wizard-target';

/** The question wizard: a dialog over the page of whom the patient asks, or of what is followed up. */
@Component({
  selector: 'ask-question',
  template: `
    <kv-modal class="small flow" noActions [title]="title | i18n" (onModalHide)="leaveOutlet()">
      <modal-content id="askQuestionModalContent">
        @if (target.isKnown()) {
          <question-wizard />
        } @else {
          <div class="wait"><div class="ui active loader"></div></div>
        }
      </modal-content>
    </kv-modal>
  `,
  styles: `
    .wait {
      position: relative;
      height: 70dvh;
    }
  `,
  providers: [WizardTarget],
  imports: [TranslatePipe, Loader, QuestionWizard, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AskQuestionComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly outlets = inject(FlowOutlets);
  protected readonly target = inject(WizardTarget);
  readonly askQuestionModal = viewChild.required(KvModalComponent);

  protected readonly title = this.target.entry?.isVideoMeeting
    ? 'Programează o consultație video'
    : 'Scrie întrebare';

  constructor() {
    closeOnBack(this.askQuestionModal);
    afterNextRender(() => void this.open());
  }

  private async open(): Promise<void> {
    if (this.target.entry && this.accounts.userId()) {
      this.askQuestionModal().show({ autofocus: false });
      const step = this.target.entry.isVideoMeeting ? 'schedule-meeting' : 'write-question';
      return void this.outlets.open('modal', step);
    }
    if (this.target.entry) tellOpening(this.analytics, this.target, NOT_SIGNED_IN, false);
    await this.outlets.close('modal');
    if (this.target.entry) await this.outlets.open('needToLogin', 'open-needToLogin-modal');
  }

  protected leaveOutlet(): void {
    void this.outlets.close('modal');
  }
}
