/*
 * Decides once, when the route opens, between the request dialog, the sign-in prompt and closing
 * the outlet. The dialog needs the state 'open-modal' and a signed-in user, and waits until the
 * target's records are known. The other two cases are handled after the first render.
 */
import { afterNextRender, ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NeedToLoginComponent } from '@app/accounts/need-to-login';
import { Accounts } from '@app/data/accounts';
import { FlowOutlets } from '@app/services/flow-outlets';
import { ConsultationDialog } from './consultation-dialog';
import { ConsultationTarget } from './consultation-target';

/** Opens the consultation request, or asks the user to sign in first. */
@Component({
  selector: 'video-consultation',
  template: `
    @if (isEntry && target.isKnown()) {
      <consultation-dialog />
    } @else if (isAskedFor && !isEntry) {
      <need-to-login />
    }
  `,
  providers: [ConsultationTarget],
  imports: [ConsultationDialog, NeedToLoginComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class VideoConsultationComponent {
  protected readonly target = inject(ConsultationTarget);
  private readonly needToLogin = viewChild(NeedToLoginComponent);
  protected readonly isAskedFor = inject(ActivatedRoute).snapshot.params['state'] === 'open-modal';
  /**
   * Not a signal: signing in later doesn't change it for this instance.
   */
  protected readonly isEntry = this.isAskedFor && !!inject(Accounts).userId();

  constructor() {
    const outlets = inject(FlowOutlets);
    afterNextRender(() => {
      if (this.isEntry) return;
      if (!this.isAskedFor) return void outlets.close('videoConsultation');
      // The prompt is in the view by now, because reaching this line means `isAskedFor &&
      // !isEntry`, the condition under which the template renders it.
      this.needToLogin()!.showNeedToLoginModal();
      void outlets.open('videoConsultation', 'need-to-login');
    });
  }
}
