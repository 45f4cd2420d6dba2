import type { Locator, Page } from '@playwright/test';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { demoLogins } from '../platform/demo/demo-data';
import { demoId, doctorId } from '../platform/demo/demo-values';
import { acceptQuestion, answerQuestion } from '../platform/questions/answers';
import { recordPayment } from '../platform/questions/payment';
import { expect, test } from './fixtures';
import { tabTo } from './input-methods';

type Role = Parameters<Page['getByRole']>[0];

/** Has the platform's usual tariff, and is nobody's own doctor. */
const doctor = doctorId('Cardiologie', 2);
const { email, password } = demoLogins.find(({ role }) => role === 'patient')!;

/** Uses the page as people do who can't see it: by the keys, and by what is read out. */
function byEar(page: Page) {
  /** Nobody has pressed a key on the page yet: the first one starts at its top. */
  let isNewPage = true;
  page.on('request', (request) => {
    if (request.isNavigationRequest() && request.frame() === page.mainFrame()) isNewPage = true;
  });
  /** What is read out under this name, in the open dialog before all else. */
  const named = (role: Role, name: string | RegExp): Locator => {
    const options = { name, exact: true };
    const inDialog = page.getByRole('dialog').getByRole(role, options);
    return inDialog.or(page.getByRole(role, options)).first();
  };
  /** Goes on from where the last step has led, which is never nowhere. */
  const reach = async (role: Role, name: string | RegExp) => {
    const target = named(role, name);
    await target.waitFor();
    if (!isNewPage) await expect(page.locator('body')).not.toBeFocused();
    isNewPage = false;
    await tabTo(target);
  };
  return {
    named,
    hear: (role: Role, name: string | RegExp) => expect(named(role, name)).toBeFocused(),
    async press(role: Role, name: string | RegExp) {
      await reach(role, name);
      await page.keyboard.press('Enter');
    },
    async type(role: Role, name: string, text: string) {
      await reach(role, name);
      await page.keyboard.type(text);
    },
  };
}

test('who has but the keys and what is read out gets from the start page to the answer', async ({
  page,
  platform,
}) => {
  const { hear, named, press, type } = byEar(page);
  await page.goto('/');
  await press('button', 'Sari la conținut');
  await hear('heading', 'Doctori');
  await press('link', 'Cardiologie');
  await press('link', /Adela Alunaru/);
  await hear('heading', /Adela Alunaru/);

  await press('button', 'Scrie întrebare');
  await type('textbox', 'Adresă de e-mail', email);
  await press('button', 'Continuă');
  await type('textbox', 'Parolă', password);
  await press('button', 'Conectează-te');

  await type('textbox', 'Localitate', 'Cluj-Napoca');
  await type('textbox', 'Vârstă', '44');
  await type('combobox', 'Sex', 'Femeie');
  await type('textbox', 'Explică problema pe scurt', 'Palpitații');
  await type('textbox', 'Explică problema în detaliu', 'De două luni am palpitații după efort.');
  await press('button', 'Continuă');
  await hear('heading', 'Sumar întrebare');
  await press('button', 'Plătește');
  await press('button', 'Aprobă plata');

  await press('button', 'Sari la conținut');
  await hear('heading', 'Palpitații');
  const { backend, data } = platform;
  const { _id: asked } = data.questions.findOne(({ title }) => title === 'Palpitații')!;
  acceptQuestion(backend, asked, doctor);
  answerQuestion(backend, asked, doctor, { answer: 'Bună ziua! Sunt nevinovate.' });
  await expect(page.getByRole('status')).toContainText(['Răspuns nou de la Dr. Adela Alunaru']);
  await expect(named('heading', 'Răspuns')).toBeAttached();
  await press('button', 'Scrie întrebare suplimentară');
  await type('textbox', 'Explică problema în detaliu', 'Pot alerga?');
});

test('a doctor who has but the keys and what is read out takes a question, answers it and adds to it', async ({
  page,
  signIn,
}) => {
  const { hear, named, press, type } = byEar(page);
  await signIn('doctor');
  await page.goto('/conversations');
  await press('link', /Palpitații de o săptămână/);
  await hear('heading', 'Palpitații de o săptămână');
  await press('button', 'Acceptă');
  await press('button', /^Răspuns final/);
  await type('textbox', 'Răspuns', 'Bună ziua! Sunt nevinovate.');
  await press('button', 'Trimite răspuns');
  await press('button', 'Da, trimite');
  await named('heading', 'Ai încărcat toate documentele necesare?').waitFor();
  await press('button', 'Da, trimite');
  await expect(page.getByRole('status')).toContainText(['Răspunsul a fost trimis.']);
  await press('button', 'Modifică răspuns');
  await press('button', 'Anulează');
  await press('button', 'Modifică răspuns');
});

test('screen readers announce a card payment that is refused after the patient came back', async ({
  page,
  platform,
  signIn,
}) => {
  const asked = demoId('plată în așteptare');
  await signIn('patient');
  await page.goto(`/conversations/${asked}?orderId=A1`);
  await expect(page.getByRole('status')).toContainText(['Așteptăm rezultatul plății']);
  recordPayment(platform.backend, asked, MobilpayErrorCode.TRANSACTION_DECLINED);
  await expect(page.getByRole('alert')).toContainText('Eroare la plată');
});

test('the heading has the focus after an administrator followed a task to its doctor', async ({
  page,
  signIn,
}) => {
  const { hear, press } = byEar(page);
  await signIn('admin');
  await page.goto('/control-panel/tasks');
  await press('button', /^Documente de verificat/);
  await press('link', 'Vezi detalii');
  await hear('heading', 'Utilizatori');
});
