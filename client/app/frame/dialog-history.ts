import { LocationChangeListener, PathLocationStrategy } from '@angular/common';
import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { OpenDialogs } from '@app/kit/modal/open-dialogs';

/** For the current page and each page before it: 1 if dialogs have added a history entry to the page, otherwise 0. */
type Steps = readonly number[];

/** Undefined for entries that the browser has added, for example after a click on a link within the page. */
const stepsHere = (): Steps | undefined => history.state?.steps;

/**
 * Adds a history entry when a dialog opens, so that "back" closes the topmost dialog instead of leaving the page. When
 * the user closes the dialog, the entry remains: the next dialog uses the same entry, and "back" skips it.
 */
@Injectable({ providedIn: 'root' })
export class DialogHistory extends PathLocationStrategy {
  private readonly openDialogs = inject(OpenDialogs);
  /** Excludes dialogs that add their own history entries. */
  private readonly dialogs = computed(() => this.openDialogs.all().filter(({ hasSteps }) => !hasSteps()));
  private entry = this.read(stepsHere() ?? [0]);
  private readonly isMoving = signal(false);
  /** True if the user has clicked or typed since the last "back". Otherwise, browsers would skip an added entry. */
  private readonly isPressed = signal(false);
  /** True if the next history entry is the dialogs' entry, because the user has just gone back from there. */
  private isStepAhead = false;

  private router?: Router;

  follow(router: Router): void {
    this.router = router;
    router.events.subscribe((event) => {
      const isStep = event instanceof NavigationStart && event.navigationTrigger === 'popstate';
      if (isStep) this.dialogs().forEach((dialog) => dialog.hide());
    });
    for (const press of ['pointerup', 'keydown']) {
      addEventListener(press, () => this.isPressed.set(true), { capture: true });
    }
    effect(() => {
      const [isPressed, hasDialogs] = [this.isPressed(), this.dialogs().length > 0];
      // During a navigation, the new history entry isn't known yet.
      const isMoving = router.currentNavigation() || this.isMoving();
      if (!hasDialogs || isMoving) return;
      if (isPressed) untracked(() => this.addStep());
      else if (this.isStepAhead) this.historyGo(1);
    });
  }

  override pushState(state: unknown, title: string, url: string, query: string): void {
    super.pushState({ ...(state as object), steps: [0, ...this.entry.steps] }, title, url, query);
    this.entry = this.read();
    this.isStepAhead = false;
  }

  override replaceState(state: unknown, title: string, url: string, query: string): void {
    super.replaceState({ ...(state as object), steps: this.entry.steps }, title, url, query);
    this.entry = this.read();
  }

  override back(): void {
    this.passPages(-1);
  }

  /** The router calls this function to restore the history when a navigation is cancelled. */
  override historyGo(pages = 0): void {
    this.isMoving.set(true);
    this.passPages(pages);
  }

  override onPopState(tell: LocationChangeListener): void {
    super.onPopState((event) => {
      this.isMoving.set(false);
      this.isPressed.set(false);
      if (event.type === 'popstate' && this.staysOnPage()) return;
      // If a dialog is asking whether to leave the page, "back" only closes this dialog.
      const question = this.router?.currentNavigation() && this.dialogs().at(-1);
      if (question) question.leave();
      else tell(event);
    });
  }

  private staysOnPage(): boolean {
    const left = this.entry;
    const steps = stepsHere() ?? [0, ...left.steps];
    // Equal lengths aren't enough: after a cancelled card payment, another page has replaced the dialogs' entry.
    const staysOnPage = steps.length === left.steps.length && steps[0] !== left.steps[0];
    if (staysOnPage) {
      // This history entry may have an outdated URL and state: copy those of the entry that was left.
      history.replaceState({ ...left.state, steps }, '', left.url);
      history.scrollRestoration = left.scrollRestoration;
    }
    this.entry = this.read(steps);
    this.isStepAhead = staysOnPage && steps[0] < left.steps[0];

    if (this.isStepAhead) {
      const topmost = this.dialogs().at(-1);
      if (topmost) topmost.leave();
      else this.back();
    }
    return staysOnPage;
  }

  private passPages(pages: number): void {
    const passed = this.entry.steps.slice(0, Math.max(0, -pages));
    super.historyGo(pages - passed.reduce((sum, steps) => sum + steps, 0));
  }

  private addStep(): void {
    const [added, ...before] = this.entry.steps;
    if (added) return;
    const { scrollRestoration } = history;
    // When the user goes back, the browser mustn't restore an old scroll position.
    history.scrollRestoration = 'manual';
    history.pushState({ ...history.state, steps: [1, ...before] }, '');
    history.scrollRestoration = scrollRestoration;
    this.entry = this.read();
    this.isStepAhead = false;
  }

  private read(steps = stepsHere()!) {
    return { state: history.state, url: location.href, scrollRestoration: history.scrollRestoration, steps };
  }
}
