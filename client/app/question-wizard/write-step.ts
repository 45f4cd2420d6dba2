import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { liveRecord } from '@app/data/collection';
import { FeatureFlags } from '@app/data/collections';
import { AnalyticsService } from '@app/services/analytics.service';
import { told } from '@app/services/told-fields';
import { hasFreePriority } from '@model/rules/order-lines';
import { FlagTypes } from '@model/tables/feature-flags';
import { QuestionPrices } from '@model/tables/question-kinds';
import { EmotionalState } from './emotional-state';
import { ExtraOption } from './extra-option';
import { extraPrice } from './extra-price';
import { ImageExtra } from './image-extra';
import { ImagePicker } from './image-picker';
import { MedicalImagingExtra } from './medical-imaging';
import { MedicalTestsExtra } from './medical-tests';
import { PatientFields } from './patient-fields';
import { ProblemFields } from './problem-fields';
import { QuestionInterpretations } from './question-interpretations';
import { VideoExtra } from './video-extra';
import { WizardFlow } from './wizard-flow';
import { WizardTarget } from './wizard-target';
import { WrittenQuestion } from './written-question';

/** The form: who has the problem, what it is, and what the doctor is to look at. */
@Component({
  selector: 'write-step',
  templateUrl: './write-step.html',
  styles: `
    form,
    .wanted-images {
      display: grid;
      gap: 1rem;
    }
    .message,
    p {
      margin: 0;
    }
  `,
  imports: [
    EmotionalState,
    TranslatePipe,
    ExtraOption,
    ImageExtra,
    ImagePicker,
    MedicalImagingExtra,
    MedicalTestsExtra,
    PatientFields,
    ProblemFields,
    VideoExtra,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WriteStep {
  private readonly analytics = inject(AnalyticsService);
  private readonly interpretations = inject(QuestionInterpretations);
  protected readonly flow = inject(WizardFlow);
  protected readonly target = inject(WizardTarget);
  protected readonly written = inject(WrittenQuestion);

  /** The patient has tried to go on: what is missing is told. */
  readonly isChecked = input.required<boolean>();

  protected readonly interpretsOnly = this.target.doctorId() === 'interpret-medical-test';
  protected readonly doctorWantsImages = computed(
    () => !!this.target.parent()?.answers?.[0]?.imagesInClarifications,
  );
  protected readonly offersTests = computed(
    () =>
      !this.target.isPractice &&
      (this.target.isPseudoDoctor() || !!this.interpretations.supportedMedicalTests().length),
  );
  protected readonly offersImaging = computed(
    () =>
      !this.target.isPractice &&
      !this.target.isVeterinary() &&
      (this.target.isPseudoDoctor() || !!this.interpretations.supportedMedicalImagistics().length),
  );
  private readonly videoFlag = liveRecord(FeatureFlags, ({ label }) => label === FlagTypes.VIDEO_FILES.label);
  protected readonly offersVideo = computed(() => {
    const { active, categories } = this.videoFlag() ?? {};
    const takesVideo = !this.target.isPractice && !this.target.entry!.isVideoMeeting;
    return takesVideo && !!active && !!categories?.includes(this.target.specialty() ?? '');
  });
  protected readonly priorityPrice = extraPrice(
    QuestionPrices.EXTRA_PRIORITY,
    (asked) => hasFreePriority(asked) && asked.patient?.freePriorityFeatureExpiryDate,
  );

  protected tellPriority(isOn: boolean): void {
    this.analytics.log('TogglePriorityCheckbox', told`${isOn}`);
  }
}
