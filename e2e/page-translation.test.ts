/*
 * Keeps two pages of the same patient open, one with its text nodes continually swapped for
 * `<font>` copies and one left alone as the reference. After both have loaded, the platform's data
 * is changed three times in a row: payment, acceptance with an answer, then refund. Each change
 * builds on the one before, and after each the two pages must again show the same text.
 */
import type { Page } from '@playwright/test';
import { demoId } from '../platform/demo/demo-values';
import { acceptQuestion, answerQuestion } from '../platform/questions/answers';
import { recordPayment, refundPayment } from '../platform/questions/payment';
import { expect, waitUntilLoaded, test, userOf } from './fixtures';

/** Imitates a browser's translation, which replaces each text node by a copy in a `<font>` element after 100 ms. */
const translate = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const translateWithin = (root: Node) => {
      const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
      while (walker.nextNode()) {
        const text = walker.currentNode as Text;
        // The copies are themselves reported by the observer, so text already inside a `<font>`
        // has to be skipped, or translation would never end.
        if (!text.data.trim() || text.parentElement?.closest('font, script, style, [translate=no]')) continue;
        const copy = document.createElement('font');
        // Each word gets an asterisk, so "Bună ziua!" becomes "Bună* ziua!*", which `textOf` can
        // undo.
        copy.appendChild(document.createElement('font')).append(text.data.replace(/\S+/g, '$&*'));
        // If the text node has left the document by then, `replaceWith` finds no parent and does
        // nothing.
        setTimeout(() => text.replaceWith(copy), 100);
      }
    };
    new MutationObserver((records) => {
      const changed = records.flatMap(({ target, addedNodes }) => [target, ...addedNodes]);
      // A changed text node is reported as its own target, and a tree walker never returns its
      // root, so the walk starts from the parent. Nodes already removed are passed over, as their
      // parent may be null.
      for (const { isConnected, parentNode } of changed) if (isConnected) translateWithin(parentNode!);
    }).observe(document.body, { childList: true, characterData: true, subtree: true });
    translateWithin(document.body);
  });

/** Returns the page's text without the marks of `translate`, and without relative times, which may differ between pages. */
const textOf = async (page: Page): Promise<string> =>
  (await page.locator('body').innerText())
    .replace(/\*/g, '')
    .replace(/\s+/g, ' ')
    .replace(/Acum \S+ \S+/g, '');

const asked = demoId('plată în așteptare');

for (const [name, address] of [
  ['the list of conversations', '/conversations'],
  ['a conversation', `/conversations/${asked}`],
] as const) {
  test(`${name} updates even if the browser translates it`, async ({ context, page, platform, signIn }) => {
    const { backend, data } = platform;
    const { _id: doctor } = userOf(platform, 'doctor');
    const changes = [
      () => recordPayment(backend, asked),
      () => {
        acceptQuestion(backend, asked, doctor);
        answerQuestion(backend, asked, doctor, { answer: 'Bună ziua!' });
      },
      () => refundPayment(backend, data.questions.get(asked)!),
    ];
    data.questions.update(asked, { chosenDoctor: doctor });
    const inRomanian = await context.newPage();
    for (const each of [page, inRomanian]) {
      await signIn('patient', each);
      await each.goto(address);
      await waitUntilLoaded(each);
    }
    await translate(page);
    for (const change of changes) {
      const before = await textOf(inRomanian);
      change();
      // The reference page must change first. Otherwise the comparison below could pass at once,
      // with both pages still showing the old text.
      await expect.poll(() => textOf(inRomanian)).not.toBe(before);
      await expect(async () => expect(await textOf(page)).toBe(await textOf(inRomanian))).toPass();
    }
  });
}
