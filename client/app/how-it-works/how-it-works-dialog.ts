/*
 * Lays out the dialog that the how-it-works variants have in common, filled from inputs. It
 * doesn't open itself: HowItWorksBase finds it by a view query and shows its modal.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { MailLink } from '@app/kit/mail-link';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { featureFlag } from '@app/services/feature-flag';
import { SUPPORT_PHONE } from '@model/deployment';
import type { User } from '@model/records/user';
import { CONVERSATION_EXPIRY_DELAY } from '@model/tables/scheduled-events';
import { DialogSection } from './dialog-section';
import { ValueTable } from './value-table';

/**
 * The counter reset on .steps makes the numbers that dialog-step displays begin at 1 for this
 * list.
 */
@Component({
  selector: 'how-it-works-dialog',
  templateUrl: './how-it-works-dialog.html',
  styleUrl: './ruled-table.css',
  styles: `
    .steps {
      display: grid;
      gap: 0.75rem;
      counter-reset: step;
    }
    .expiry,
    value-table + p {
      margin-top: 0.75rem;
    }
    td {
      width: 70%;
    }
    td > small {
      display: block;
    }
  `,
  imports: [MailLink, TranslatePipe, DisplayNamePipe, DialogSection, ValueTable, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HowItWorksDialog {
  readonly stepsHeading = input.required<string>();
  /**
   * Optional, because the base class may find no user for the selected id.
   */
  readonly doctor = input<User>();
  readonly responseTime = input.required<string>();
  readonly isEstimated = input(true);
  /**
   * The transform lets a parent write the bare attribute withVideo to mean true. Leaving it out
   * gives false.
   */
  readonly withVideo = input(false, { transform: booleanAttribute });

  /**
   * Public, unlike the fields below, because showModal() in the base class calls show() on it.
   */
  readonly howItWorksModal = viewChild.required(KvModalComponent);

  protected readonly wasShown = signal(false);
  protected readonly scheduledEventsFlag = featureFlag('scheduledEventsFlag');
  /**
   * Copied into a field because a template can read only members of its class, not imported
   * constants.
   */
  protected readonly conversationExpiryDelay = CONVERSATION_EXPIRY_DELAY;
  protected readonly supportPhone = SUPPORT_PHONE;
}
