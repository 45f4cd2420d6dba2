import { allStyles } from '@app/kit/all-styles';

/** Removes the prerendered page. If the user has already clicked there, repeats the click on the real screen. */
export async function removePrerenderedPage(): Promise<void> {
  const opening = document.getElementById('opening') as (HTMLElement & { press?: MouseEvent }) | null;
  if (!opening) return;
  await allStyles();
  const { press } = opening;
  opening.remove();
  if (!press) return;
  const pressed = document.elementFromPoint(press.clientX, press.clientY);
  const target = pressed?.closest<HTMLElement>('a, button, input, select');
  target?.focus();
  target?.click();
}
