import { afterNextRender, ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { FlowOutlets } from '@app/services/flow-outlets';
import { ConsultationDialog } from './consultation-dialog';
import { ConsultationTarget } from './consultation-target';

/** A patient's request for a phone or video consultation, made over the doctor's practice page. */
@Component({
  selector: 'video-consultation',
  template: `
    @if (isEntry && target.isKnown()) {
      <consultation-dialog />
    }
  `,
  providers: [ConsultationTarget],
  imports: [ConsultationDialog],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VideoConsultationComponent {
  protected readonly target = inject(ConsultationTarget);
  private readonly isAskedFor = inject(ActivatedRoute).snapshot.params['state'] === 'open-modal';
  /** Otherwise the address names a step of a request that is gone, or there is nobody yet who asks. */
  protected readonly isEntry = this.isAskedFor && !!inject(Accounts).userId();

  constructor() {
    const outlets = inject(FlowOutlets);
    afterNextRender(async () => {
      if (this.isEntry) return;
      await outlets.close('videoConsultation');
      if (this.isAskedFor) await outlets.open('needToLogin', 'open-needToLogin-modal');
    });
  }
}
