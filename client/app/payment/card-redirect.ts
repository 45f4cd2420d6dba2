import type { CardPaymentForm } from '@model/contract/question-wizard';

/** The page reloads if the card processor's page hasn't opened after this time. */
const REDIRECT_TIMEOUT_MS = 60_000;

/** Opens the card processor's page. The browser's "back" doesn't lead to the sent form. */
export function redirectToCardProcessor(
  { action, ...fields }: CardPaymentForm,
  questionId: string | undefined,
  /** The id of the form, which analytics scripts look for. */
  formId = 'mpform',
): Promise<never> {
  const form = document.createElement('form');
  form.id = formId;
  form.method = 'POST';
  form.action = action;
  form.hidden = true;
  for (const name of ['env_key', 'data'] as const) {
    const field = Object.assign(document.createElement('input'), { id: name, name, value: fields[name] });
    form.append(field);
  }
  document.body.append(form);

  history.replaceState(null, '', questionId ? `/conversations/${questionId}` : '/conversations');
  const open = () => location.reload();
  // Load the new URL if "back" restores this page from the browser's cache.
  addEventListener('pageshow', ({ persisted }) => persisted && open());
  setTimeout(open, REDIRECT_TIMEOUT_MS);
  form.submit();
  // Never resolves, so that the button stays busy until the page is left.
  return new Promise(() => undefined);
}
