/*
 * Renders a question's answers as an accordion, with the doctor who accepted the question above
 * each text, and tells the parent whether all answers are collapsed. One signal holds the index of
 * the open answer, and both the active item and the preview flag are derived from it. A change in
 * an item goes to the handler, which updates the signal first and then emits the new flag.
 */
import { ChangeDetectionStrategy, Component, computed, input, output, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { KvAccordionComponent, KvAccordionItemComponent } from '@app/kit/accordion/accordion';
import { SpecialtyLinePipe } from '@app/pipes/specialty-line.pipe';
import { Users } from '@app/data/collections';
import type { Question } from '@model/records/question';

/** Shows the doctor's answers to the previous question. */
@Component({
  selector: 'question-preview-answer',
  template: `
    <sm-accordion class="styled">
      @for (answer of question().answers; track $index) {
        <sm-accordion-item
          [active]="openItem() === $index"
          [preview]="preview()"
          [previewText]="answer.answer"
          (activeChange)="toggled($index, $event)"
        >
          <span class="accordion-title">{{ 'Vezi ultimul răspuns al doctorului' | i18n }}</span>
          <div class="accordion-content">
            @if (doctor(); as doctor) {
              @let profile = doctor.doctorProfile;
              <div class="doctor">
                <doctor-portrait size="44" [picture]="profile?.profilePicture" />
                <div>
                  <a [routerLink]="['/doctors', doctor._id]">
                    {{ profile?.prefix | i18n }} {{ profile?.firstName | i18n }}
                    {{ profile?.lastName | i18n }}
                  </a>
                  <div class="muted">{{ profile | specialtyLine }}</div>
                </div>
              </div>
            }
            <p lang="ro">{{ answer.answer }}</p>
          </div>
        </sm-accordion-item>
      }
    </sm-accordion>
  `,
  styles: `
    .doctor {
      display: flex;
      gap: 0.75rem;
      align-items: center;
      margin-bottom: 0.75rem;
    }
    p {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
  imports: [
    RouterLink,
    TranslatePipe,
    DoctorPortrait,
    KvAccordionComponent,
    KvAccordionItemComponent,
    SpecialtyLinePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionPreviewComponent {
  readonly question = input.required<Question>();
  /**
   * Carries true when no answer is open and false when one is.
   */
  readonly accordionChangingEvent = output<boolean>();

  protected readonly doctor = computed(() => Users.get(this.question().acceptedBy));

  /**
   * Undefined means that all answers are closed. Index 0 is a valid open answer, so this must be
   * compared with undefined and not tested for truthiness.
   */
  protected readonly openItem = signal<number | undefined>(undefined);
  protected readonly preview = computed(() => this.openItem() === undefined);

  protected toggled(index: number, isOpen: boolean): void {
    // A closing item clears the signal only if it is still the open one. If answer 1 opens while 0
    // is open and 0 then reports that it closed, the signal stays at 1. Without the comparison,
    // that late report would mark everything as collapsed.
    this.openItem.update((open) => (isOpen ? index : open === index ? undefined : open));
    this.accordionChangingEvent.emit(this.preview());
  }
}
