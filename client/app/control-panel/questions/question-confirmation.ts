/*
 * Asks an administrator to confirm one of four actions on a question: deleting it, marking it as
 * paid, ending it or refunding it. The `of` input picks an entry from `steps`, which supplies the
 * texts, the server call and the test for whether the action is still needed. The dialog follows
 * the live question while it is open: `obstacle` hides the confirm button as soon as there is a
 * reason not to go on, and `confirm` runs the call and closes the dialog.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL } from '@app/kit/modal/modal';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import type { Question } from '@model/records/question';
import { referenceOf } from '@model/rules/anonymous-id';
import { progressOf } from '@model/rules/awaited-answers';
import { paymentIsRefunded, paymentIsSuccessful } from '@model/rules/payments';
import { doctorOf } from '@model/rules/question-doctors';
import { QuestionDialog } from './question-dialog';

const CHANGED = 'Întrebarea s-a schimbat între timp. Citește-o înainte să decizi.';

/**
 * What one action needs in this dialog. A new action takes an entry in `steps`; the template and
 * the class read just these fields.
 */
interface Step {
  title: string;
  header: string;
  details: string[];
  icon: string;
  button: string;
  /**
   * Switches the message to the error style with a warning sign, and the button from primary to
   * negative.
   */
  isDangerous?: boolean;
  /**
   * The resolved value is ignored. A rejected promise is what reports a failure.
   */
  execute(connection: PlatformConnection, question: Question): Promise<unknown>;
  /** Returns true if the action is no longer needed. */
  isDone(question: Question | undefined): boolean;
  /** The notice to show if the action is no longer needed. */
  done?: string;
}

/**
 * `satisfies` checks each entry against `Step` but keeps the exact keys, so the `of` input accepts
 * 'delete', 'enchant', 'end' and 'refund' and the compiler rejects other names.
 */
const steps = {
  delete: {
    title: 'Ești sigur că vrei să ștergi întrebarea?',
    header: 'Pot să apară inconsistențe în aplicație!',
    details: ['Dacă există date asociate (aprecieri, aprobări, etc.), datele pot să devine inconsistente.'],
    icon: 'remove',
    button: 'Șterge',
    isDangerous: true,
    execute: (connection, { _id }) => connection.call('deleteQuestion', _id),
    isDone: (question) => !question,
  },
  enchant: {
    title: 'Ești sigur că vrei să actualizezi statusul plații?',
    header: 'În urma actualizării, statusul întrebării va fi marcat ca plătit!',
    details: ['După actualizare, se va crea factura asociată întrebării.'],
    icon: 'undo',
    button: 'Actualizează',
    // Besides the id, this call sends the question's `chosenDoctor`; the other three send the id
    // alone.
    execute: (connection, { _id, chosenDoctor }) => connection.call('enchantQuestion', _id, chosenDoctor),
    isDone: (question) => paymentIsSuccessful(question),
    done: 'Întrebarea este deja plătită.',
  },
  end: {
    title: 'Ești sigur că vrei să marchezi întrebarea ca finalizată?',
    header: 'În urma actualizării, întrebarea va fi marcată ca încheiată!',
    details: [
      'Doctorii nu mai pot răspunde.',
      'După actualizare, utilizatorul va putea scrie altă întrebare.',
      'Întrebarea nu poate fi demarcată!',
    ],
    icon: 'flag checkered',
    button: 'Marchează întrebarea',
    execute: (connection, { _id }) => connection.call('markQuestionAsEnded', _id),
    // False without a question, so `obstacle` then goes on to the inherited check.
    isDone: (question) => !!question?.noAnswerNeeded,
    done: 'Întrebarea este deja încheiată.',
  },
  refund: {
    title: 'Ești sigur că vrei să restitui plata întrebării?',
    header: 'În urma actualizării, plata întrebării va fi restituită!',
    details: ['După actualizare, se va crea factura de ramburs asociată întrebării.'],
    icon: 'money bill alternate',
    button: 'Restituie',
    execute: (connection, { _id }) => connection.call('refundQuestion', _id),
    isDone: (question) => paymentIsRefunded(question),
    done: 'Plata a fost deja restituită.',
  },
} satisfies Record<string, Step>;

/**
 * The line with the owner and the amount appears only for a refund; a missing price reads as 0
 * lei, and credits are added if there are any. The confirm button passes the question as shown at
 * the click.
 */
@Component({
  selector: 'question-confirmation',
  template: `
    @let step = this.step();
    <kv-modal class="small" [title]="step.title">
      <modal-content>
        @if (question(); as question) {
          <h2>{{ question.title }}</h2>
          <p>
            Cod ref. <b>{{ referenceOf(question) }}</b>
          </p>
          @if (doctor(); as doctor) {
            <p>
              Doctor: <b>{{ doctor | displayName }}</b>
            </p>
          }
          @if (of() === 'refund') {
            <p>
              {{ owner() | displayName }}: <b>{{ question.type?.price ?? 0 }} lei</b>
              @if (question.credits) {
                și {{ question.credits }} lei credite
              }
            </p>
          }
          <p class="description">{{ question.description }}</p>
        }
        <div class="ui icon {{ step.isDangerous ? 'error' : 'info' }} message">
          <i class="{{ step.isDangerous ? 'warning sign' : 'info circle' }} icon" aria-hidden="true"></i>
          <div>
            <div class="header">{{ step.header }}</div>
            @for (detail of step.details; track detail) {
              <p>{{ detail }}</p>
            }
          </div>
        </div>
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        @if (!obstacle()) {
          <button
            type="button"
            class="ui {{ step.isDangerous ? 'negative' : 'primary' }} button"
            [busy]="confirm"
            (click)="confirm(question()!)"
          >
            <i class="{{ step.icon }} icon" aria-hidden="true"></i>
            {{ step.button }}
          </button>
        }
      </modal-actions>
    </kv-modal>
  `,
  styles: `
    h2 {
      margin: 0 0 0.5rem;
    }
    .description {
      max-height: 12rem;
      overflow-y: auto;
      white-space: pre-line;
    }
  `,
  imports: [BusyDirective, DisplayNamePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionConfirmation extends QuestionDialog {
  private readonly connection = inject(PlatformConnection);

  readonly of = input.required<keyof typeof steps>();

  /**
   * A template can use only members of its class, so the imported function is exposed here.
   */
  protected readonly referenceOf = referenceOf;
  protected readonly owner = computed(() => Users.get(this.question()?.owner));
  protected readonly doctor = computed(() => {
    const question = this.question();
    // This is the imported `doctorOf`, which takes a question, not the inherited method of that
    // name, which takes an answer. The check before it keeps an undefined question out of the
    // call.
    return question && Users.get(doctorOf(question));
  });
  /**
   * Widened to `Step`, so that the optional `isDangerous` and `done` can be read whichever entry
   * is chosen.
   */
  protected readonly step = computed<Step>(() => steps[this.of()]);

  /**
   * Returns the reason not to go on, or an empty string. The most specific reason comes first: if
   * a colleague refunds the question while this dialog asks about the refund, the administrator
   * reads that the payment was already returned, not merely that the question has changed.
   */
  protected override obstacle(): string {
    // Show no notice during the server call, because this action itself changes the question.
    if (this.confirm.isBusy()) return '';
    const { isDone, done = '' } = this.step();
    if (isDone(this.question())) return done;
    // An inherited reason outranks the general notice that the question has changed.
    return super.obstacle() || (this.hasChanged(progressOf) ? CHANGED : '');
  }

  /**
   * The question arrives as an argument from the click, so the call and the error message concern
   * the question that the administrator confirmed, even if the dialog shows another by then. The
   * alert repeats its title and reference for the same reason, and prefers the error's `reason` to
   * its `message`.
   */
  protected readonly confirm = this.action(
    async (questionId, question: Question) => {
      await this.step().execute(this.connection, question);
      // Not reached if the call above is rejected, so a failed action doesn't close the dialog
      // here.
      this.close(questionId);
    },
    ({ reason, message }, _questionId, question) =>
      alert(`${question.title ?? ''}\nCod ref. ${referenceOf(question)}\n\n${reason ?? message}`),
  );
}
