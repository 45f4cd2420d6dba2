import { allStyles } from '@app/kit/all-styles';

/**
 * The page has shown what the first screen looks like. Now that screen is there, and takes the press that came too
 * early for it.
 */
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
