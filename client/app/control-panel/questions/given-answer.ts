/*
 * Shows one doctor's answer to a question: a link to the doctor's profile, then the answer bubble
 * with a block about the remote consultation. The parent passes in the question and the answer,
 * and the doctor's profile is looked up in `Users` by the answer's `doctorId`. What was asked for
 * (kind of call, duration, phone) is read from the question's `remoteConsultation`, while dates,
 * platform and links come from the answer's.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { AnswerBubble } from '@app/conversation/answer-bubble';
import { Users } from '@app/data/collections';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import { JoinedPipe } from '@app/pipes/joined.pipe';
import { TrailingTitlePipe } from '@app/pipes/trailing-title.pipe';
import { WebAddressPipe } from '@app/pipes/web-address.pipe';
import type { Question, QuestionAnswer } from '@model/records/question';
import { doctorName } from '@model/rules/doctor-title';

/**
 * The block inside the bubble takes the first case that fits. An agreed date shows the confirmed
 * consultation with its details; a `remoteConsultation` without one lists the dates that the
 * doctor proposed; with neither, an answer without text reads "Fără răspuns". An answer that has
 * text and no `remoteConsultation` leaves the block empty. A `voiceOrVideo` other than 'video',
 * even a missing one, reads "telefonică".
 */
@Component({
  selector: 'given-answer',
  template: `
    @let consultation = answer().remoteConsultation;
    @let agreed = consultation?.finalConsultationDate;
    @let asked = question().remoteConsultation;
    @if (profile(); as profile) {
      <p>
        <a
          class="roomy-link"
          [routerLink]="[
            '/doctors',
            answer().doctorId,
            profile.firstName + ' ' + profile.lastName | trailingTitle,
          ]"
          >{{ name() }}</a>&ngsp;<span class="muted">{{
          [profile.category, profile.titleCategory] | joined
        }}</span>
      </p>
    }
    <answer-bubble [question]="question()" [answer]="answer()">
      <div aboutConsultation>
        @if (agreed) {
          <b>Consultația a fost confirmată!</b>
          <dl>
            <dt>Dată:</dt>
            <dd>{{ agreed | consultationTime }}</dd>
            <dt>Tip:</dt>
            <dd>{{ asked?.voiceOrVideo === 'video' ? 'video' : 'telefonică' }}</dd>
            <dt>Durată:</dt>
            <dd>{{ asked?.maxDuration }} minute</dd>
            @for (detail of details(); track detail.name) {
              <dt>{{ detail.name }}:</dt>
              <dd>
                @if (detail.address | webAddress; as address) {
                  <a target="_blank" rel="noopener" [href]="address">click aici</a>
                } @else {
                  {{ detail.text }}
                }
              </dd>
            }
          </dl>
        } @else if (consultation) {
          Date de programare propuse de către doctor:
          <ul>
            @for (date of consultation.consultationDates; track $index) {
              <li>{{ date | consultationTime }}</li>
            }
          </ul>
        } @else if (!answer().answer) {
          <p class="muted">Fără răspuns</p>
        }
      </div>
    </answer-bubble>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      gap: 0.25rem 0.75rem;
      margin: 0.5rem 0 0;
    }
    dd {
      margin: 0;
    }
    ul {
      margin: 0.25rem 0 0;
      padding-left: 1.25rem;
    }
  `,
  imports: [AnswerBubble, ConsultationTimePipe, JoinedPipe, RouterLink, TrailingTitlePipe, WebAddressPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GivenAnswer {
  readonly question = input.required<Question>();
  readonly answer = input.required<QuestionAnswer>();

  /**
   * While no profile is found, the template leaves out the paragraph with the name and link, and
   * still shows the bubble.
   */
  protected readonly profile = computed(() => Users.get(this.answer().doctorId)?.doctorProfile);
  protected readonly name = computed(() => doctorName(this.profile()));
  protected readonly details = computed(() => {
    // The empty object lets an answer without a `remoteConsultation` pass; its three values are
    // then undefined and their rows are filtered out.
    const { videoConsultationPlatform, patientConsultationURL, doctorConsultationURL } =
      this.answer().remoteConsultation ?? {};
    // Rows without text are dropped, so a phone number and a patient link alone give two rows. The
    // two link rows also carry an `address`: the template shows "click aici" if `webAddress`
    // accepts it, and the raw text otherwise. The names must stay unique, because the template
    // tracks the rows by them.
    return [
      { name: 'Număr de telefon', text: this.question().remoteConsultation?.phone },
      { name: 'Platformă', text: videoConsultationPlatform },
      { name: 'Link pacient', text: patientConsultationURL, address: patientConsultationURL },
      { name: 'Link doctor', text: doctorConsultationURL, address: doctorConsultationURL },
    ].filter(({ text }) => text);
  });
}
