import { effect, ElementRef, Signal } from '@angular/core';

/** A conversation counts as loaded if its size hasn't changed for this time, in milliseconds. */
const SETTLING_TIME = 1000;

/** Scrolls to the end of a conversation while content loads. */
export function keepEndInView(
  thread: Signal<ElementRef<HTMLElement> | undefined>,
  end: Signal<ElementRef<HTMLElement> | undefined>,
): void {
  effect((onCleanup) => {
    const [grown, last] = [thread()?.nativeElement, end()?.nativeElement];
    if (!grown || !last) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const growth = new ResizeObserver(() => {
      clearTimeout(timer);
      timer = setTimeout(leave, SETTLING_TIME);
      last.scrollIntoView({ block: 'end' });
      const [menu, header, title] = [
        document.querySelector('main-menu header')!,
        grown.previousElementSibling!,
        grown.firstElementChild!,
      ].map((element) => element.getBoundingClientRect());
      // In narrow or low windows, the conversation's header isn't sticky and may be above the main menu.
      const top = Math.max(menu!.bottom, header!.bottom);
      // Scroll to the start of unsent changes, or of the consultation details, which contains the date and time.
      const notice = grown.querySelector(
        'question-edit unsent-text, answer-card:last-of-type consultation-details',
      );
      if (notice && notice.getBoundingClientRect().top < top) notice.scrollIntoView();
      if (title!.top < top) scrollBy(0, Math.max(title!.bottom - top, 0));
      // Keep this message visible: before the payment, it asks the patient to choose another time.
      if (grown.querySelector('meeting-controls .message')) return;
      // In low windows, the bar with the payment button isn't sticky, so scroll to the bar. "nearest" shows the top
      // of the bar if the bar is higher than the window.
      const payment = grown.querySelector('payment-error .foot-bar');
      if (payment && payment.getBoundingClientRect().bottom > innerHeight)
        payment.scrollIntoView({ block: 'nearest' });
    });
    growth.observe(grown);
    const leave = () => growth.disconnect();
    const moves = ['wheel', 'touchstart', 'keydown', 'pointerdown'];
    moves.forEach((move) => addEventListener(move, leave, { once: true, passive: true }));
    onCleanup(() => {
      leave();
      clearTimeout(timer);
      moves.forEach((move) => removeEventListener(move, leave));
    });
  });
}
