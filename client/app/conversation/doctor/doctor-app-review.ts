/*
 * Asks a doctor, in one modal with two steps, whether they would rate the mobile app. The
 * `enableFeedback` signal picks the step: false shows the question, true swaps the title, body and
 * buttons for a feedback form. A yes closes the modal, while a no reports the answer and moves on
 * to the form, whose text goes out in a second call. A parent starts the flow through `open`.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { userAction } from '@app/services/user-action';

@Component({
  selector: 'doctor-app-review',
  template: `
    <kv-modal
      keepsText
      class="tiny"
      [title]="enableFeedback() ? 'Cum putem îmbunătăți expriența?' : 'Evaluare aplicație ⭐⭐⭐⭐⭐'"
    >
      <modal-content>
        @if (enableFeedback()) {
          <div class="ui form">
            <form-field
              labelInside
              label="Cum putem îmbunătăți expriența?"
              placeholder="Scrie-ne ce nu îți place sau ce ai vrea să adăugăm în aplicație."
            >
              <textarea rows="10" [(ngModel)]="feedbackText"></textarea>
            </form-field>
          </div>
          <p class="muted">
            Acest feedback este confidențial și ne ajută să îmbunătățim aplicația pentru medici.
          </p>
        } @else {
          <h2>Ai da 5 stele aplicației mobile Kelvora?</h2>
          <p>
            Evaluarea ta ne ajută să fim mai vizibili în Google Play Store / Apple App Store și să îți aducem
            mai mulți clienți.
          </p>
        }
      </modal-content>
      <modal-actions>
        @if (enableFeedback()) {
          <button closesModal></button>
          <button type="button" class="ui primary button" [busy]="sendFeedback" (click)="sendFeedback()">
            Trimite feedback
          </button>
        } @else {
          <button type="button" class="ui button" (click)="handleAppReviewFeedback(false)">Nu, ignoră</button>
          <button type="button" class="ui primary button" (click)="handleAppReviewFeedback(true)">
            Da, acordă 5⭐
          </button>
        }
      </modal-actions>
    </kv-modal>
  `,
  styles: `
    textarea {
      max-height: 60dvh;
      animation: appear 0.25s ease-out;
    }
    .muted {
      margin-top: 0.75rem;
    }
  `,
  imports: [BusyDirective, FormField, FormsModule, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorAppReviewComponent {
  /**
   * Both calls go through this connection and pass `currentDoctorId()` at the moment of the click,
   * so a changed input is picked up without further code.
   */
  private readonly connection = inject(PlatformConnection);
  readonly appReviewFeedback = viewChild.required(KvModalComponent);

  readonly currentDoctorId = input.required<string>();

  protected readonly enableFeedback = signal(false);
  protected readonly feedbackText = signal('');

  /**
   * Goes back to the question before showing the modal. Without the reset, a doctor who answered
   * no earlier would land directly on the feedback form, because the signal outlives the closing
   * of the modal.
   */
  open(): void {
    this.enableFeedback.set(false);
    this.appReviewFeedback().show();
  }

  protected handleAppReviewFeedback(liked: boolean): void {
    // Not awaited: the modal closes or changes step at once, whatever the server answers. Both
    // answers are reported, so `liked` is false for a doctor who then writes feedback.
    void this.connection.call('doctorAppReview', this.currentDoctorId(), liked);
    if (liked) this.appReviewFeedback().hide();
    else this.enableFeedback.set(true);
  }

  protected readonly sendFeedback = userAction(async () => {
    // The modal is hidden only after this call has succeeded. If it rejects, the next line is
    // skipped, so the form stays open with the text still in `feedbackText`.
    await this.connection.call('doctorAppFeedback', this.currentDoctorId(), this.feedbackText());
    this.appReviewFeedback().hide();
  }, 'Mesajul nu a putut fi trimis.');
}
