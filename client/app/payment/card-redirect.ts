import type { CardPaymentForm } from '@model/contract/question-wizard';

/** The page reloads if the card processor's page hasn't opened after this time. */
const REDIRECT_TIMEOUT_MS = 60_000;

export function redirectToCardProcessor(
  { action, ...fields }: CardPaymentForm,
  questionId: string | undefined,
  /** Analytics scripts find the form by this id. */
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
  // Reload the page if the user goes back and the browser shows a cached copy.
  addEventListener('pageshow', ({ persisted }) => persisted && open());
  setTimeout(open, REDIRECT_TIMEOUT_MS);
  form.submit();
  // Never resolves, so that the button stays busy until the page is left.
  return new Promise(() => undefined);
}
