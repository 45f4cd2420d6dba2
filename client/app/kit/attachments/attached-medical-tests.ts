/*
 * Lists the medical tests of a question, each with a heading and either the link typed by the
 * patient or the uploaded files. Records exist in an older and a newer data format. The
 * interpretation name is converted here to one bilingual shape, while `ReportFilesComponent` does
 * the same for the files. The template therefore has no branches for the format.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { BilingualPipe } from '@app/pipes/bilingual.pipe';
import { JoinedPipe } from '@app/pipes/joined.pipe';
import { WebAddressPipe } from '@app/pipes/web-address.pipe';
import type { BilingualText } from '@model/records/medical-test';
import type { OlderInterpretationType, Question, QuestionMedicalTest } from '@model/records/question';
import { ReportFilesComponent } from './report-files';

/**
 * The older format has an object under `ro`, such as `{ name: 'Veche' }`, and the newer one has
 * the text itself. A missing type counts as newer.
 */
const isOlder = (type: QuestionMedicalTest['interpretationType']): type is OlderInterpretationType =>
  typeof type?.ro === 'object';

/**
 * A link takes precedence: if a test has `uploadLink`, its interpretation name and files are not
 * shown. Text that `webAddress` doesn't accept stays visible but is not clickable, which keeps a
 * typed "javascript:" address out of `href`.
 */
@Component({
  selector: 'attached-medical-tests',
  host: { class: 'attachments' },
  template: `
    @for (test of question()?.medicalTests; track $index) {
      <section class="medical-attachment">
        <h3>{{ [test.medicalTestType | bilingual, test.medicalTestSubtype | bilingual] | joined: ' - ' }}</h3>
        @if (test.uploadLink; as link) {
          <p>
            {{ 'Link fișiere' | i18n }}:
            <strong class="typed-link">
              @if (link | webAddress; as address) {
                <a systemBrowser target="_blank" rel="noopener" [href]="address">{{ link }}</a>
              } @else {
                {{ link }}
              }
            </strong>
          </p>
        } @else {
          @if (interpretationName(test) | bilingual; as name) {
            <p>{{ name }}:</p>
          }
          <report-files [question]="question()!" [files]="test.files" />
        }
      </section>
    }
  `,
  imports: [
    TranslatePipe,
    BilingualPipe,
    JoinedPipe,
    WebAddressPipe,
    SystemBrowserDirective,
    ReportFilesComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AttachedMedicalTestsComponent {
  readonly question = input<Question | null>();

  /**
   * Turns `{ ro: { name: 'Veche' }, en: { name: 'Old' } }` into `{ ro: 'Veche', en: 'Old' }`.
   * Newer values, and undefined, are returned unchanged.
   */
  protected interpretationName({ interpretationType: type }: QuestionMedicalTest): BilingualText | undefined {
    return isOlder(type) ? { ro: type.ro.name, en: type.en.name } : type;
  }
}
