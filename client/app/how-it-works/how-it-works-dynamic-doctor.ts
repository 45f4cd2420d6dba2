/*
 * Provides the how-it-works variant for dynamic doctors, inheriting the prices and showModal()
 * from the base class and adding a response time and a video flag.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { featureFlag } from '@app/services/feature-flag';
import { DialogStep } from './dialog-step';
import { HowItWorksBase } from './how-it-works-base';
import { HowItWorksDialog } from './how-it-works-dialog';
import { ValueTable } from './value-table';

@Component({
  selector: 'how-it-works-dynamic',
  templateUrl: './how-it-works-dynamic-doctor.html',
  imports: [TranslatePipe, DialogStep, HowItWorksDialog, ValueTable],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HowItWorksDynamicDoctorComponent extends HowItWorksBase {
  /**
   * Comes from the parent, whereas the medical test variant uses a constant.
   */
  readonly responseTime = input.required<string>();

  protected readonly videoConsultFlag = featureFlag('videoConsultFlag');
}
