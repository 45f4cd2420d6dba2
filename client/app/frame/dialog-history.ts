import { LocationChangeListener, PathLocationStrategy } from '@angular/common';
import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { OpenDialogs } from '@app/kit/modal/open-dialogs';

/** For the current page, then for each earlier page: 1 if "back" must skip an extra history entry, otherwise 0. */
type Steps = readonly number[];

/** Undefined for history entries that the browser has added. */
const stepsHere = (): Steps | undefined => history.state?.steps;

/**
 * Adds a history entry for open dialogs, so that "back" closes the dialog instead of leaving the page. The entry
 * remains after the dialog has closed, and "back" skips it.
 */
@Injectable({ providedIn: 'root' })
export class DialogHistory extends PathLocationStrategy {
  private readonly openDialogs = inject(OpenDialogs);
  private readonly dialogs = computed(() => this.openDialogs.all().filter(({ hasSteps }) => !hasSteps()));
  private entry = this.read(stepsHere() ?? [0]);
  private readonly isMoving = signal(false);
  /** True after a click or key press: browsers skip history entries that were added without one. */
  private readonly isPressed = signal(false);
  private readonly isStepAhead = signal(false);

  private router?: Router;

  follow(router: Router): void {
    this.router = router;
    router.events.subscribe((event) => {
      const isStep = event instanceof NavigationStart && event.navigationTrigger === 'popstate';
      if (!isStep) return;
      this.dialogs().forEach((dialog) => !dialog.isLocked() && dialog.hide());
    });
    for (const press of ['pointerup', 'keydown']) {
      addEventListener(press, () => this.isPressed.set(true), { capture: true });
    }
    effect(() => {
      const [isPressed, hasDialogs] = [this.isPressed(), this.dialogs().length > 0];
      // Wait until the navigation has ended, because it changes the history.
      const isMoving = router.currentNavigation() || this.isMoving();
      if (!hasDialogs || isMoving) return;
      if (isPressed) untracked(() => this.addStep());
      else if (this.isStepAhead()) this.historyGo(1);
    });
  }

  override pushState(state: unknown, title: string, url: string, query: string): void {
    super.pushState({ ...(state as object), steps: [0, ...this.entry.steps] }, title, url, query);
    this.entry = this.read();
    this.isStepAhead.set(false);
  }

  override replaceState(state: unknown, title: string, url: string, query: string): void {
    super.replaceState({ ...(state as object), steps: this.entry.steps }, title, url, query);
    this.entry = this.read();
  }

  override back(): void {
    this.passPages(-1);
  }

  /** The router calls this function to restore the history after a cancelled navigation. */
  override historyGo(pages = 0): void {
    this.isMoving.set(true);
    this.passPages(pages);
  }

  override onPopState(listener: LocationChangeListener): void {
    super.onPopState((event) => {
      this.isMoving.set(false);
      this.isPressed.set(false);
      if (event.type === 'popstate' && this.handleStep()) return;
      // If a dialog asks whether to leave the page, "back" closes the dialog and the user stays.
      const question = this.router?.currentNavigation() && this.dialogs().at(-1);
      if (question) question.leave();
      else listener(event);
    });
  }

  private handleStep(): boolean {
    const left = this.entry;
    const steps = stepsHere() ?? [0, ...left.steps];
    const staysOnPage = steps.length === left.steps.length && steps[0] !== left.steps[0];
    if (staysOnPage) {
      history.replaceState({ ...left.state, steps }, '', left.url);
      history.scrollRestoration = left.scrollRestoration;
    }
    this.entry = this.read(steps);
    this.isStepAhead.set(staysOnPage && steps[0] < left.steps[0]);

    if (this.isStepAhead()) {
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
    this.isStepAhead.set(false);
  }

  private read(steps = stepsHere()!) {
    return { state: history.state, url: location.href, scrollRestoration: history.scrollRestoration, steps };
  }
}
