import type { CardPaymentForm } from '@model/contract/question-wizard';

/** A processor that hasn't answered after this long, in milliseconds, won't. */
const REDIRECT_TIMEOUT_MS = 60_000;

/**
 * Leaves the client for the card processor's page, which sends the patient back to the question's conversation. The way
 * back without paying leads there too: the question waits for its payment, and isn't asked a second time.
 */
export function redirectToCardProcessor(
  { action, ...fields }: CardPaymentForm,
  questionId: string | undefined,
  /** For page tags. */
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
  // Some browsers show the page again as it was left.
  addEventListener('pageshow', ({ persisted }) => persisted && open());
  setTimeout(open, REDIRECT_TIMEOUT_MS);
  form.submit();
  // What was pressed is under way until the page has gone.
  return new Promise(() => undefined);
}
