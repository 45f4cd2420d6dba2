import {
  afterNextRender,
  Directive,
  ElementRef,
  EnvironmentInjector,
  inject,
  OnDestroy,
} from '@angular/core';

/**
 * For a form or message that a button opens within the page. Scrolls the element into view and focuses its first field.
 * When the element is removed, the focus may return to the button, which must stay in the page, `hidden` if needed.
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
