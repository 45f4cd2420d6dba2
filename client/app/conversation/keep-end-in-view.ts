import { effect, ElementRef, Signal } from '@angular/core';

/** Pictures, names and earlier questions that come late make the thread longer. */
const SETTLING_TIME = 1000;

/** Opens a thread at its end, and stays there while it settles, unless the reader moves. */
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
      const [header, title] = [grown.previousElementSibling!, grown.firstElementChild!].map((element) =>
        element.getBoundingClientRect(),
      );
      // The day and hour of a call are seen with the way into it, which stands below them.
      const call = grown.querySelector('answer-card:last-of-type consultation-details');
      if (call && call.getBoundingClientRect().top < header!.bottom) call.scrollIntoView();
      // The title that the thread begins with is seen as a whole, or not at all.
      if (title!.top < header!.bottom) scrollBy(0, Math.max(title!.bottom - header!.bottom, 0));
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
