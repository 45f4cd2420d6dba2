/*
 * Leads the user through a consultation request in a dialog. `ConsultationFlow` holds the current
 * step, and `ConsultationRequest` holds the form and the order; both are provided here, so each
 * dialog has its own. The step selects the content and the buttons, and hiding the dialog makes
 * the flow leave.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  effect,
  inject,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { showErrors } from '@app/kit/form/form-rules';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { PaymentDisabled } from '@app/payment/payment-disabled';
import { ConsultationFlow } from './consultation-flow';
import { ConsultationRequest } from './consultation-request';
import { RequestCheckout } from './request-checkout';
import { RequestForm } from './request-form';

/**
 * The form is inert while the order is busy, so that the user can't edit it meanwhile. The action
 * bar has no case for `confirm-payment` and stays empty during that step.
 */
@Component({
  selector: 'consultation-dialog',
  template: `
    <kv-modal
      keepsText
      hasSteps
      class="small flow"
      [title]="'Cerere de consultație' | i18n"
      (onModalHide)="flow.leave()"
    >
      <modal-content>
        @switch (flow.step()) {
          @case ('write-question') {
            <request-form [inert]="request.order.isBusy()" />
          }
          @case ('confirm-payment') {
            <request-checkout />
          }
          @case ('payment-disabled') {
            <payment-disabled [hasText]="!!request.value().title">
              <p>
                {{
                  'Până se rezolvă problema cu sistemul voce/video aveți la dispoziție varianta cu întrebare text.'
                    | i18n
                }}
              </p>
            </payment-disabled>
          }
        }
      </modal-content>
      <modal-actions id="videoConsultationModalActions">
        @switch (flow.step()) {
          @case ('write-question') {
            <div class="total" translate="no" aria-live="polite">
              <i class="money bill alternate outline icon" aria-hidden="true"></i> Total -
              {{ request.order.bill().total }} lei
            </div>
            <button
              id="goNextButton"
              type="button"
              class="ui primary button"
              [busy]="request.order"
              [disabled]="!flow.paymentEnabled()"
              (click)="goToProvidePayment()"
            >
              {{ 'Continuă' | i18n }}
              <i class="arrow right icon" aria-hidden="true"></i>
            </button>
          }
          @case ('payment-disabled') {
            <button closesModal>
              <i class="remove icon" aria-hidden="true"></i>
              {{ 'Anulează' | i18n }}
            </button>
          }
        }
      </modal-actions>
    </kv-modal>
  `,
  providers: [ConsultationRequest, ConsultationFlow],
  imports: [BusyDirective, PaymentDisabled, RequestCheckout, RequestForm, TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConsultationDialog {
  protected readonly flow = inject(ConsultationFlow);
  protected readonly request = inject(ConsultationRequest);
  readonly videoConsultationModal = viewChild.required(KvModalComponent);

  constructor() {
    // The modal exists only after rendering; reading the required `viewChild` in the constructor
    // would throw. The modal is shown first, without waiting for the flow to open.
    afterNextRender(() => {
      this.videoConsultationModal().show({ autofocus: false });
      void this.flow.open();
    });
    // Scroll each new step to its top, and let screen readers start there.
    effect(() => {
      // Read only to make the effect depend on the step; without it, a new step would not be
      // scrolled to its top.
      this.flow.step();
      const { modal } = this.videoConsultationModal();
      // The effect can run before the modal is shown, when there is nothing to focus or scroll.
      if (!modal.open) return;
      // Focusing must not scroll by itself, since the next line sets the position.
      modal.focus({ preventScroll: true });
      modal.scrollTo({ top: 0 });
    });
  }

  /**
   * An invalid form stays on its step and shows its errors within this modal.
   */
  protected goToProvidePayment(): void {
    const { videoConsultationForm } = this.request;
    if (videoConsultationForm.valid) void this.flow.goToProvidePayment();
    else showErrors(videoConsultationForm, this.videoConsultationModal().modal);
  }
}
