import type { CardPaymentForm } from '@model/contract/question-wizard';

/** Leaves the client for the card processor's page, which sends the patient back to the question's conversation. */
export function goToCardProcessor({ action, ...fields }: CardPaymentForm): void {
  const form = document.createElement('form');
  form.id = 'mpform';
  form.method = 'POST';
  form.action = action;
  form.hidden = true;
  for (const name of ['env_key', 'data'] as const) {
    const field = Object.assign(document.createElement('input'), { id: name, name, value: fields[name] });
    form.append(field);
  }
  document.body.append(form);
  form.submit();
}
