import type { InstallPrompt } from '@app/services/page-globals';

/** Suppresses the browser's offer to install the app, and saves the event for a dialog that is shown later. */
export function keepInstallPrompt(): void {
  addEventListener('beforeinstallprompt', (event) => {
    event.preventDefault();
    window.installPrompt = event as InstallPrompt;
  });
}
