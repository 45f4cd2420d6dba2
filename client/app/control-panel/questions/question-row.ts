/*
 * Renders one question as a table row of the control panel. The values shown are computed signals
 * over the question input, the user collection and a live clock, so they follow changes in the
 * record as well as passing time. The row opens no dialogs itself: a click leaves through one of
 * two outputs, and the parent decides what to show. The record of the question's owner is
 * subscribed to here, while the doctors' records have to be loaded by the parent.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { liveTime } from '@app/data/clock';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { IconButton } from '@app/kit/icon-button';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { ProfilePicturePipe } from '@app/pipes/profile-picture.pipe';
import type { GroupsAssignedInfo } from '@model/contract/question-handling';
import type { Question } from '@model/records/question';
import { referenceOf } from '@model/rules/anonymous-id';
import { assignedDoctorState } from '@model/rules/doctor-notices';
import { QuestionLabelAction, questionLabels, responseProgress } from './question-labels';
import { getHumanRelativeTime } from '@model/rules/relative-time';
import { doctorPanelQuery } from '../shared/doctor-panel-query';
import { questionsPanelQuery } from '../shared/questions-panel-query';
import { describeDevice, getPlatformIcon } from '../shared/platform-icon';
import { presentLabels, RowLabel, RowLabelComponent } from '../shared/row-label';
import { RowLabels } from '../shared/row-labels';

/**
 * The dialogs that a row can ask its parent to open. 'groups' is excluded because that click
 * leaves through eventDeletionWanted, with an event id instead of a name.
 */
export type QuestionDialogName =
  Exclude<QuestionLabelAction, 'groups'> | 'assign' | 'deletion' | 'details' | 'free' | 'note' | 'notify';

@Component({
  selector: 'tr[questionRow]',
  templateUrl: './question-row.html',
  styleUrl: './question-row.css',
  imports: [
    IconButton,
    DisplayNamePipe,
    DoctorPortrait,
    KvTooltipDirective,
    ProfilePicturePipe,
    RouterLink,
    RowLabelComponent,
    RowLabels,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionRow {
  /**
   * Read inside the computed values below, so that relative times and progress are worked out
   * again whenever the clock signal changes.
   */
  private readonly now = liveTime();

  readonly question = input.required<Question>({ alias: 'questionRow' });
  /** Only for questions to the first available doctor. */
  readonly groups = input<GroupsAssignedInfo>();
  /**
   * Emits just the name of the dialog; the parent already knows which question the row belongs to.
   */
  readonly opened = output<QuestionDialogName>();
  /** Emits the id of the scheduled event that the administrator wants to delete. */
  readonly eventDeletionWanted = output<string>();

  /**
   * Each entry names the dialog that it opens, so an action added here needs a matching dialog in
   * the parent.
   */
  protected readonly actions: readonly { dialog: QuestionDialogName; name: string; icon: string }[] = [
    { dialog: 'free', name: 'Oferă întrebare gratuită', icon: 'gift' },
    { dialog: 'details', name: 'Vezi detalii', icon: 'file alternate outline' },
    { dialog: 'assign', name: 'Asignează doctori', icon: 'doctor' },
    { dialog: 'notify', name: 'Trimite notificare', icon: 'stopwatch' },
    { dialog: 'deletion', name: 'Șterge întrebare', icon: 'remove' },
  ];

  /**
   * Has no value until the subscription made in the constructor delivers the user.
   */
  protected readonly owner = computed(() => Users.get(this.question().owner));
  protected readonly ownerQuestions = computed(() => questionsPanelQuery(this.question().owner));

  protected readonly reference = computed((): RowLabel => {
    const reference = referenceOf(this.question());
    return { icons: ['hashtag'], text: reference, tooltip: `Cod referință: ${reference}` };
  });
  /**
   * The note label is present with or without a note: a plus to add one, or a blue edit icon once
   * it has content. The time of the last update is added to the tooltip only if it is known, even
   * when the content has since been emptied.
   */
  protected readonly identity = computed(() => {
    const { userEnv, note } = this.question();
    const noted = note?.updatedAt && getHumanRelativeTime(note.updatedAt, true, this.now());
    return presentLabels<'note'>([
      userEnv && { icons: [getPlatformIcon(userEnv)], tooltip: describeDevice(userEnv) },
      {
        icons: [note?.content ? 'edit' : 'plus'],
        colour: note?.content ? 'blue' : undefined,
        tooltip: `${note?.content ? 'Editează' : 'Adaugă'} notă${noted ? ` (actualizat acum ${noted})` : ''}`,
        action: 'note',
      },
    ]);
  });
  protected readonly labels = computed(() =>
    questionLabels(this.question(), {
      now: this.now(),
      // Finds only users that are already loaded, so names and pictures in the labels can be
      // absent at first.
      profileOf: (doctorId) => Users.get(doctorId)?.doctorProfile,
      groups: this.groups(),
    }),
  );
  protected readonly progress = computed(() => responseProgress(this.question(), this.now()));
  /**
   * Lists the assigned doctors in the order of the record. A doctor who isn't loaded still gets an
   * entry, without a picture. The state is spread last, so its fields would replace earlier ones
   * of the same name.
   */
  protected readonly assigned = computed(() =>
    (this.question().assignedDoctors ?? []).map(({ doctorId }) => {
      const doctor = Users.get(doctorId);
      return {
        doctorId,
        picture: doctor?.doctorProfile?.profilePicture,
        query: doctorPanelQuery(doctorId, doctor),
        ...assignedDoctorState(this.question(), doctor, this.now()),
      };
    }),
  );

  protected startAction(label: QuestionLabelAction): void {
    // The assertions hold because groupsLabel sets the 'groups' action only when the groups have
    // an eventId. Giving that action to another label would break this.
    if (label === 'groups') this.eventDeletionWanted.emit(this.groups()!.eventId!);
    else this.opened.emit(label);
  }

  constructor() {
    // The owner is read inside a function because a required input has no value yet while the
    // constructor runs.
    subscribeTo('user', () => [this.question().owner]);
  }
}
