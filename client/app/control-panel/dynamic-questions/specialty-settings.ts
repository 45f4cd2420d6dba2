/*
 * Manages one specialty's row of the dynamic questions table: its on/off switch, its response time
 * and its groups of doctors. What is shown is computed from two resources that the parent owns.
 * Changes go to the server and are followed by a reload of the resource concerned, so the server's
 * state and not a local edit decides what the row shows next. Changes to groups share one helper,
 * changeGroups, for this.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import type { MethodResource } from '@app/data/method-resource';
import { Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { DoctorLine } from '@app/doctor-profile/doctor-line';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { BusyDirective } from '@app/kit/busy';
import { KvDropdownDirective } from '@app/kit/dropdown/dropdown';
import { IconButton } from '@app/kit/icon-button';
import { WhenDrawnDirective } from '@app/kit/lazy-row';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { Toasts } from '@app/kit/toast/toasts';
import { userAction } from '@app/services/user-action';
import { isEqual } from '@model/ddp/ejson';
import type { DynamicDoctorsGroups, DynamicQuestionsCategories } from '@model/records/settings-record';
import type { User } from '@model/records/user';
import { calculateResponseTimeEstimate } from '@model/rules/response-time';
import { HOUR } from '@model/tables/durations';
import { DEFAULT_DYNAMIC_RESPONSE_TIME_HOURS } from '@model/tables/limits';
import { CollapsibleList } from '../shared/collapsible-list';
import { DoctorGroup } from './doctor-group';
import { StoredSwitch } from '../stored-switch';

/**
 * Also stands in when no time is stored for a specialty, so it has to be among the choices below.
 */
const usualTime = `<${DEFAULT_DYNAMIC_RESPONSE_TIME_HOURS} oră`;
/**
 * The time is saved as a text and not as a number of hours. If a wording changes, times stored
 * earlier no longer match a choice.
 */
const responseTimes = [
  '<30 minute',
  usualTime,
  ...[2, 3, 5, 8].map((hours) => calculateResponseTimeEstimate(hours * HOUR).human),
];

@Component({
  selector: 'tbody[specialtySettings]',
  templateUrl: './specialty-settings.html',
  styleUrl: './specialty-settings.css',
  imports: [
    KvTooltipDirective,
    IconButton,
    BusyDirective,
    DoctorGroup,
    DoctorLine,
    DoctorPortrait,
    CollapsibleList,
    KvDropdownDirective,
    StoredSwitch,
    WhenDrawnDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SpecialtySettings {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);

  /**
   * The specialty's name. It is the key under which the settings, the response times and the
   * groups are looked up.
   */
  readonly specialtySettings = input.required<string>();
  /** The specialty's online doctors. Undefined while loading. */
  readonly doctors = input.required<readonly User[] | undefined>();
  readonly settingsResource = input.required<MethodResource<DynamicQuestionsCategories | undefined>>();
  readonly groupsResource = input.required<MethodResource<DynamicDoctorsGroups | undefined>>();

  protected readonly settings = computed(() => this.settingsResource().value());
  /**
   * Undefined while loading and also when the specialty has no entry yet.
   */
  protected readonly doctorGroups = computed(
    () => this.groupsResource().value()?.categories?.[this.specialtySettings()],
  );

  protected readonly responseTimes = responseTimes;
  protected readonly groups = computed(() => this.doctorGroups()?.groups);
  /**
   * A group's number is its position, counted from 0: three groups give 0, 1 and 2.
   */
  protected readonly groupNumbers = computed(() => [...(this.groups() ?? []).keys()]);
  /**
   * An empty text while the groups are unknown, so that no false 0 appears. A doctor who is in two
   * groups counts twice: [['a'], ['a', 'b']] gives 3.
   */
  protected readonly numberOfGroupedDoctors = computed(() => this.groups()?.flat().length ?? '');
  protected readonly isOn = computed(() => !!this.settings()?.categories?.[this.specialtySettings()]);

  protected readonly storedTime = computed(
    () => this.settings()?.categories_response_time?.[this.specialtySettings()] ?? usualTime,
  );
  /**
   * Holds the time picked but not yet saved, and returns to the stored time whenever that changes.
   */
  protected readonly chosenTime = linkedSignal(this.storedTime);

  /**
   * Gives no warnings while the specialty is off or its groups are unknown. For [['a'], []] only
   * the second text remains. For [[], []] both do. With no groups at all only the first does,
   * because every is true for an empty list.
   */
  protected readonly warnings = computed(() => {
    const groups = this.groups();
    if (!this.isOn() || !groups) return [];
    return [
      groups.some((group) => group.length) ? '' : 'Niciun doctor alocat în grupuri pentru',
      groups.every((group) => group.length) ? '' : 'Exista un grup gol pentru',
    ].filter(Boolean);
  });

  /**
   * Returns a text, as DoctorGroup expects, with the empty text for no group. A doctor found in
   * several groups is shown in the last of them.
   */
  protected groupOf(doctorId: string): string {
    const number = this.groups()?.findLastIndex((group) => group.includes(doctorId)) ?? -1;
    return number < 0 ? '' : String(number);
  }
  /**
   * Undefined if the user isn't in the local collection or has no picture.
   */
  protected readonly pictureOf = (doctorId: string) => Users.get(doctorId)?.doctorProfile?.profilePicture;

  /**
   * Errors are not caught here: after the reload the rejection goes on to the caller.
   */
  protected readonly toggle = async (specialty: string, isOn: boolean) => {
    try {
      await this.connection.call('updateDynamicQuestionSettings', specialty, isOn, 'categories');
    } finally {
      // Runs after a failure too, so that the row shows what the server really holds.
      await this.settingsResource().reload();
    }
  };

  protected readonly saveTime = userAction(async (time: string) => {
    // Read once before the first await, because the input could change during the call and the
    // messages must name the specialty that was saved.
    const specialty = this.specialtySettings();
    // Choosing the stored time again is refused without a server call. That includes the usual
    // time when nothing is stored, since storedTime falls back to it.
    if (time === this.storedTime()) {
      return this.toasts.error(`Timpul mediu de raspuns pentru ${specialty} nu a fost actualizat`);
    }
    await this.connection.call('updateDynamicQuestionSettings', specialty, time, 'categories_response_time');
    this.toasts.success(`Timpul mediu de raspuns pentru ${specialty} a fost actualizat cu succes`);
    await this.settingsResource().reload();
  }, 'Timpul de răspuns nu a putut fi salvat.');

  /**
   * The test is on the text, so "0" counts as a group and is sent as the number 0. Only the empty
   * text takes the doctor out.
   */
  protected readonly setGroup = (doctorId: string, group: string) =>
    group
      ? this.changeGroups('addDoctorToDynamicGroup', doctorId, this.specialtySettings(), Number(group))
      : this.changeGroups('deleteDoctorFromGroup', doctorId, this.specialtySettings());
  protected readonly addNewGroup = userAction(
    () => this.changeGroups('addNewGroupToCategory', this.specialtySettings()),
    'Grupul nu a putut fi adăugat.',
  );
  protected readonly deleteGroup = userAction(async (group: number, doctorIds: readonly string[]) => {
    // Reload first: the server deletes a group by its position, which another administrator may have changed.
    await this.groupsResource().reload();
    // doctorIds is the group's content as the caller knew it. If group 1 was ['b'] and is ['c']
    // after the reload, nothing is deleted. The contents are compared because a reload brings new
    // arrays, for which === would fail.
    if (!isEqual(this.groups()?.[group], doctorIds))
      return this.toasts.error('Grupurile s-au schimbat între timp.');
    await this.changeGroups('deleteGroupFromCategory', group, this.specialtySettings());
  }, 'Grupul nu a putut fi șters.');

  /**
   * Has the type of the connection's own call, so each method name keeps its argument and result
   * types. The fields above may refer to it because they use it only when they are called.
   */
  private readonly changeGroups: PlatformConnection['call'] = async (name, ...args) => {
    try {
      return await this.connection.call(name, ...args);
    } finally {
      // Reload after errors too, because another administrator may have changed the groups.
      await this.groupsResource().reload();
    }
  };
}
