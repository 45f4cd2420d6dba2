/** The page brings the styles of its first picture; the whole sheet may come after the first screen. */
export async function allStyles(): Promise<void> {
  const sheet = document.querySelector('link[rel="stylesheet"][media="print"]');
  if (!sheet) return;
  await new Promise((resolve) => ['load', 'error'].forEach((end) => sheet.addEventListener(end, resolve)));
}
