import { inject, Injectable } from '@angular/core';
import { Meta } from '@angular/platform-browser';
import { RouterStateSnapshot, TitleStrategy } from '@angular/router';
import { HelpersService } from '@app/services/helpers.service';

/** Sets the page title from the route. Screens can replace this title with `HelpersService.setMetaTags`. */
@Injectable()
export class ScreenTitles extends TitleStrategy {
  private readonly helpers = inject(HelpersService);
  private readonly description = inject(Meta).getTag('name=description')?.content ?? '';
  private title: string | undefined;

  override updateTitle(state: RouterStateSnapshot): void {
    const title = this.buildTitle(state);
    // Keep a title that the screen has set itself, if only a query parameter or a dialog's route has changed.
    if (title && title !== this.title) this.helpers.setMetaTags(title, this.description);
    this.title = title;
  }
}
