import { booleanAttribute, ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { AttachedImagesComponent } from '@app/kit/attachments/attached-images';
import { DoctorPreviews } from '@app/services/doctor-previews';
import type { Question, QuestionAnswer } from '@model/records/question';
import { doctorName } from '@model/rules/doctor-title';
import { ChatBubble } from './chat-bubble';
import { MessageFoot } from './message-foot';

@Component({
  selector: 'answer-bubble',
  template: `
    <chat-bubble from="doctor" [class.wide]="isEdited()">
      <h2 class="visually-hidden">{{ 'Răspuns' | i18n }}</h2>
      @if (answer().freeClarificationRequired && role() !== 'admin' && !isEarlier()) {
        <p class="back-question">
          <i class="question circle outline icon" aria-hidden="true"></i>
          @if (isOwn()) {
            {{ 'Ai solicitat clarificări' | i18n }}
          } @else {
            {{ author() }} {{ 'a solicitat clarificări' | i18n }}
          }
        </p>
      }
      @if (!isEdited()) {
        @if (answer().answer; as text) {
          <p lang="ro" [attr.id]="textId()" [innerText]="text"></p>
        }
        <ng-content select="[aboutConsultation]" />
        <div class="files">
          <attached-images [answer]="answer()" [questionId]="question()._id" />
        </div>
        <message-foot [author]="author()" [picture]="doctor()?.profilePicture" [at]="answer().updatedAt" />
      }
      <ng-content />
    </chat-bubble>
  `,
  styleUrl: './message.css',
  imports: [AttachedImagesComponent, ChatBubble, MessageFoot, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnswerBubble {
  readonly question = input.required<Question>();
  readonly answer = input.required<QuestionAnswer>();
  readonly isEdited = input(false);
  readonly isEarlier = input(false, { transform: booleanAttribute });
  readonly textId = input<string>();

  private readonly previews = inject(DoctorPreviews);
  private readonly accounts = inject(Accounts);
  protected readonly role = this.accounts.role;
  protected readonly isOwn = computed(() => this.answer().doctorId === this.accounts.userId());
  protected readonly doctor = computed(() => this.previews.of(this.answer().doctorId)()?.doctorProfile);
  protected readonly author = computed(() => doctorName(this.doctor()));
}
