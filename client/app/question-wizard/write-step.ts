/*
 * Backs the wizard step in which the patient writes the question and chooses extras. Apart from
 * its input `wasSubmitted`, it keeps no state of its own: it combines signals of the injected
 * store, context, interpretations and attachments into values for the template. As the store's
 * `question` is computed from the same services, what is offered here and what is ordered follow
 * the same state.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ClarifiedImaging } from './clarified-imaging';
import { EmotionalStateSelect } from './emotional-state-select';
import { ExtraCheckbox } from './extra-checkbox';
import { extraPrice } from './extra-price';
import { ImageExtra } from './image-extra';
import { ImagePicker } from './image-picker';
import { InterpretationsExtra } from './interpretations-extra';
import { PatientFields } from './patient-fields';
import { ProblemFields } from './problem-fields';
import { QuestionAttachments } from './question-attachments';
import { QuestionInterpretations } from './question-interpretations';
import { UnpaidQuestion } from './unpaid-question';
import { VideoExtra } from './video-extra';
import { WizardContext } from './wizard-context';
import { WizardStore } from './wizard-store';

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
    .subject {
      font-weight: 600;
      overflow-wrap: anywhere;
    }
    .wanted-images .message {
      margin-bottom: 1rem;
    }
  `,
  imports: [
    ClarifiedImaging,
    EmotionalStateSelect,
    TranslatePipe,
    ExtraCheckbox,
    ImageExtra,
    ImagePicker,
    InterpretationsExtra,
    PatientFields,
    ProblemFields,
    UnpaidQuestion,
    VideoExtra,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WriteStep {
  private readonly interpretations = inject(QuestionInterpretations);
  protected readonly context = inject(WizardContext);
  protected readonly store = inject(WizardStore);

  /**
   * Angular throws if a required input is read before the parent has bound it, so don't read this
   * in a field initializer or the constructor.
   */
  readonly wasSubmitted = input.required<boolean>();

  /** For example "Ioana · Febră 39", or only the title if the patient is anonymous. */
  protected readonly subject = computed(() => {
    // `filter(Boolean)` drops an undefined nickname as well as an empty title, so no separator is
    // left over.
    const { nickname, title } = this.store.question();
    return [nickname, title].filter(Boolean).join(' · ');
  });
  /** Keep a selected option visible, even if the doctor no longer offers it. */
  protected readonly offersTests = computed(
    () =>
      this.interpretations.takesTests() &&
      (this.context.isPseudoDoctor() ||
        !!this.interpretations.offers.tests().length ||
        this.store.fields().medicalTestsInterpretation),
  );
  /**
   * `takesImaging()` comes first: if it is false, even a selected option is hidden, and the
   * store's `question` counts it as false too.
   */
  protected readonly offersImaging = computed(
    () =>
      this.interpretations.takesImaging() &&
      (this.context.isPseudoDoctor() ||
        !!this.interpretations.offers.imaging().length ||
        this.store.fields().medicalImagisticsInterpretation),
  );
  private readonly attachments = inject(QuestionAttachments);
  protected readonly images = this.attachments.images;
  /**
   * Holds the function, not its result, so that each call gives the current answer.
   */
  protected readonly offersVideo = this.attachments.takesVideo;
  protected readonly priorityPrice = extraPrice('priority');
}
