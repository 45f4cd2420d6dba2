import { Pipe, PipeTransform } from '@angular/core';
import type { ConsultationDate } from '@model/records/video-meeting';
import { consultationDateIn } from '@model/rules/consultation-dates';
import { deviceZone, HOME_ZONE, zoneName } from '@model/rules/time-zones';
import { LanguagePipe } from './language-pipe';

/**
 * A proposed or agreed time of a remote consultation, as it was written: "05.03.2026 18:30". Where the reader's clock
 * shows another time then, the writer's zone and the own time stand beside it.
 */
@Pipe({ name: 'consultationTime', pure: false })
export class ConsultationTimePipe extends LanguagePipe<ConsultationDate> implements PipeTransform {
  protected describe(time: ConsultationDate): string {
    const { date, hour, minute, timezone = HOME_ZONE } = time;
    const written = `${date} ${hour}:${minute}`;
    const own = consultationDateIn(deviceZone(), time);
    if (own.date === date && own.hour === hour && own.minute === minute) return written;
    const ownTime = `${own.date === date ? '' : `${own.date} `}${own.hour}:${own.minute}`;
    const zone = zoneName(timezone, this.translate.isDefaultLang);
    return `${written}, ${zone} (${this.translate.instant('la tine')}: ${ownTime})`;
  }
}
