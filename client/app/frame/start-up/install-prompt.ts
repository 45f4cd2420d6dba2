import type { InstallPrompt } from '@app/services/page-globals';

/** The browser's own banner gives way to the offer that a screen makes at a better moment. */
export function keepInstallPrompt(): void {
  addEventListener('beforeinstallprompt', (event) => {
    event.preventDefault();
    window.installPrompt = event as InstallPrompt;
  });
}
