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
 * If the button must disappear meanwhile, use `hidden`, not `@if`, so that the focus can return to the button.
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
