import type { CardPaymentForm } from '@model/contract/question-wizard';

/** If the card processor's page hasn't opened after this time, the conversation opens instead. */
const REDIRECT_TIMEOUT_MS = 60_000;

/** Opens the card processor's page. "Back" then leads to the conversations, so that no question is sent twice. */
export function redirectToCardProcessor(
  { action, ...fields }: CardPaymentForm,
  questionId: string | undefined,
  /** Analytics scripts look for this id. */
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
  // Reload if the browser shows the old page from memory after "back".
  addEventListener('pageshow', ({ persisted }) => persisted && open());
  setTimeout(open, REDIRECT_TIMEOUT_MS);
  form.submit();
  // Never resolves, so that the button stays busy until the page is left.
  return new Promise(() => undefined);
}
