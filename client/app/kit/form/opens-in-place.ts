import {
  afterNextRender,
  Directive,
  ElementRef,
  EnvironmentInjector,
  inject,
  OnDestroy,
} from '@angular/core';

/**
 * On a form that a button opens within the page: the focus goes to its first field, and back to the button when the
 * form goes. The button must be there all the time, merely `hidden` while the form is open. A message that a button
 * brings comes into sight with it, and leaves the focus where it is.
 */
@Directive({ selector: '[opensInPlace]' })
export class OpensInPlace implements OnDestroy {
  private readonly injector = inject(EnvironmentInjector);
  private readonly opener = document.activeElement as HTMLElement | null;

  constructor() {
    const form = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => {
      form.querySelector<HTMLElement>(':is(select, input, textarea):enabled')?.focus({ preventScroll: true });
      form.scrollIntoView({ block: 'nearest' });
    });
  }

  ngOnDestroy(): void {
    const giveBack = () => {
      if (document.activeElement === document.body) this.opener?.focus();
    };
    afterNextRender(giveBack, { injector: this.injector });
  }
}
