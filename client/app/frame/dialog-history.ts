import { LocationChangeListener, PathLocationStrategy } from '@angular/common';
import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { OpenDialogs } from '@app/kit/modal/open-dialogs';

/** Whether dialogs have added an entry of the history over the page, and over each page before it: 1 or 0. */
type Steps = readonly number[];

/** The browser's own entries, such as those of a link within the page, have none. */
const stepsHere = (): Steps | undefined => history.state?.steps;

/**
 * Open dialogs are a step of the browser's history, so that "back", a phone's most pressed key, closes the topmost and
 * stays on the page. The step can't be taken away once they have closed by themselves: the next one uses it, and whoever
 * leaves the page passes over it.
 */
@Injectable({ providedIn: 'root' })
export class DialogHistory extends PathLocationStrategy {
  private readonly openDialogs = inject(OpenDialogs);
  /** Those that have no steps of their own. */
  private readonly dialogs = computed(() => this.openDialogs.all().filter(({ hasSteps }) => !hasSteps()));
  /** The entry of the history that is in sight. */
  private entry = this.read(stepsHere() ?? [0]);
  private readonly isMoving = signal(false);
  /** Of a page that adds a step without a press since the last one, browsers pass over all: "back" would lead out of the site. */
  private readonly isPressed = signal(false);
  /** "Back" has taken it from a dialog: it is there for what is still open, or opens next. */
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
      // Where in the history that ends is not known yet.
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

  /** The router goes back to where it was when somebody stays on a page after all. */
  override historyGo(pages = 0): void {
    this.isMoving.set(true);
    this.passPages(pages);
  }

  override onPopState(tell: LocationChangeListener): void {
    super.onPopState((event) => {
      this.isMoving.set(false);
      this.isPressed.set(false);
      if (event.type === 'popstate' && this.staysOnPage()) return;
      // The page asks whether to leave it: the answer is no, and the router goes back to where it was.
      const question = this.router?.currentNavigation() && this.dialogs().at(-1);
      if (question) question.leave();
      else tell(event);
    });
  }

  private staysOnPage(): boolean {
    const left = this.entry;
    const steps = stepsHere() ?? [0, ...left.steps];
    // The page of a card payment that was called off has taken the place of a step: it is as high as the page below.
    const staysOnPage = steps.length === left.steps.length && steps[0] !== left.steps[0];
    if (staysOnPage) {
      // What the page has changed in its address since then stays.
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
    // Who comes back to the page below is still where they have scrolled to by then.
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
