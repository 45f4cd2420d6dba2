/** Resolves when the full style sheet has loaded or failed to load. */
export async function allStyles(): Promise<void> {
  const sheet = document.querySelector('link[rel="stylesheet"][media="print"]');
  if (!sheet) return;
  await new Promise((resolve) => ['load', 'error'].forEach((end) => sheet.addEventListener(end, resolve)));
}
