import { inject } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';

/** Copies the text without the clipboard API, from a selected field. */
function copyFromField(text: string): boolean {
  const focused = document.activeElement as HTMLElement | null;
  const field = document.createElement('textarea');
  field.value = text;
  field.style.cssText = 'position: fixed; top: 0; left: 0; opacity: 0';
  document.body.append(field);
  field.select();
  const isCopied = document.execCommand?.('copy') ?? false;
  field.remove();
  focused?.focus({ preventScroll: true });
  return isCopied;
}

/**
 * Creates a function that copies a text and shows the translated message `success`, or an error.
 * The function resolves with true if the text was copied.
 */
export function clipboard(): (text: string, success: string, title?: string) => Promise<boolean> {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);

  return async (text, success, title) => {
    const isCopied = await Promise.resolve()
      .then(() => navigator.clipboard.writeText(text))
      .then(
        () => true,
        () => copyFromField(text),
      );
    if (isCopied) toasts.success(success, title);
    else toasts.error(translate.instant('Textul nu a putut fi copiat.'));
    return isCopied;
  };
}
