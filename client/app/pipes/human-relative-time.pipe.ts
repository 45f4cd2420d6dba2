import { Pipe, PipeTransform } from '@angular/core';
import { liveTime } from '@app/data/clock';
import { getHumanRelativeTime } from '@model/rules/relative-time';
import { SignalPipe } from './signal-pipe';

/** Returns how long ago the date was, as "3 ore" or "3 hours ago". */
@Pipe({ name: 'humanRelativeTime', pure: false })
export class HumanRelativeTimePipe extends SignalPipe<Date | null | undefined> implements PipeTransform {
  private readonly now = liveTime();

  protected describe(date: Date | null | undefined): string | undefined {
    return getHumanRelativeTime(date, this.translate.isDefaultLang, this.now());
  }
}

/** Returns how long ago the date was, as "Acum 3 ore" or "3 hours ago". */
@Pipe({ name: 'ago', pure: false })
export class AgoPipe extends HumanRelativeTimePipe implements PipeTransform {
  protected override describe(date: Date | null | undefined): string | undefined {
    const time = super.describe(date);
    return time && this.translate.isDefaultLang ? `Acum ${time}` : time;
  }
}
