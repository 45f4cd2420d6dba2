/*
 * Draws the line below a message with the author's portrait and name and, if known, the time. The
 * time is rendered twice, relative to now for the screen and as a date for paper, where a relative
 * time would soon be out of date.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { AgoPipe } from '@app/pipes/human-relative-time.pipe';
import type { PictureReference } from '@model/records/picture';

@Component({
  selector: 'message-foot',
  template: `
    <doctor-portrait size="24" [picture]="picture()" />
    <span class="author">{{ author() }}</span>
    @if (at(); as time) {
      <time [attr.datetime]="time.toISOString()">
        <span class="not-printed">
          {{ time | ago }} <i class="clock outline icon" aria-hidden="true"></i>
        </span>
        <span class="only-printed">{{ time | date: 'dd.MM.yyyy' }}</span>
      </time>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 0.25rem 0.5rem;
      align-items: center;
      margin-top: 0.9rem;
      color: var(--muted);
      font-size: var(--text-small);
    }
    .author {
      flex: 1 1 auto;
    }
    .icon {
      margin: 0;
    }
  `,
  imports: [AgoPipe, DatePipe, DoctorPortrait],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MessageFoot {
  readonly author = input.required<string>();
  readonly picture = input<PictureReference | null>();
  /**
   * Callers must bind this input, but may pass undefined: the time element is then left out.
   */
  readonly at = input.required<Date | undefined>();
}
