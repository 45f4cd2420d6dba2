import { inject, Injectable } from '@angular/core';
import { Meta } from '@angular/platform-browser';
import { RouterStateSnapshot, TitleStrategy } from '@angular/router';
import { HelpersService } from '@app/services/helpers.service';

/** Names a screen as the table of routes does. A screen that knows better than the table names itself. */
@Injectable()
export class ScreenTitles extends TitleStrategy {
  private readonly helpers = inject(HelpersService);
  private readonly description = inject(Meta).getTag('name=description')?.content ?? '';
  private title: string | undefined;

  override updateTitle(state: RouterStateSnapshot): void {
    const title = this.buildTitle(state);
    // A dialog that opens over the screen, or a new query, leaves the screen's own title alone.
    if (title && title !== this.title) this.helpers.setMetaTags(title, this.description);
    this.title = title;
  }
}
