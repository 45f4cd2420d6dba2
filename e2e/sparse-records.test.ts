import type { Page } from '@playwright/test';
import { pagesOf } from './addresses';
import { expect, settle, test } from './fixtures';

/** Fields that records may come without, whoever has written them. */
const unsure = new Set(
  `emails services createdAt updatedAt lastActiveAt userEnv userSource source searchHistory
  marketingCommunicationOptions credits mobilpay viewed location prefix titlePrefix supraCategory profilePicture phone
  about summary social linkedInConsent currentWorkPlace workExperience education papers conferences certifications
  memberships medicalArticles verified hidden freeAnswer priceSettings badges activity feeTransfers documents
  activeContractDocument identityCard contract onboarding unreadNewsCount appRatingReview appVersion
  title description patientDetails files video medicalTests medicalImagistics videoMeetingDetails remoteConsultation
  advertisedResponseTime firstQuestion numberOfGroupsAssigned assignedAt acceptedAt seenByDoctorsArray feedback note
  discountProperties seen nickname`.split(/\s+/),
);

const thin = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.map(thin);
  if (!value || typeof value !== 'object') return value;
  const sure = Object.entries(value).filter(([name]) => !unsure.has(name));
  return Object.fromEntries(sure.map(([name, held]) => [name, thin(held)]));
};

/** Records and answers come with nothing but what they are sure to have. */
const thinOut = (page: Page) =>
  page.routeWebSocket('**/websocket', (socket) => {
    socket.connectToServer().onMessage((text) => socket.send(JSON.stringify(thin(JSON.parse(String(text))))));
  });

/** What stands where a value is missing: its want in the program's words, or signs around nothing. */
const wantsOn = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const names = ['title', 'alt', 'aria-label', 'placeholder', 'data-tooltip', 'href', 'src'];
    const elements = [...document.querySelectorAll('main *, main-menu *, dialog *')];
    const texts = [
      document.title,
      document.body.innerText,
      ...elements.flatMap((element) => names.map((name) => element.getAttribute(name) ?? '')),
      ...[...document.querySelectorAll('input, textarea')].map((field) => (field as HTMLInputElement).value),
    ];
    const wants =
      /.*(\b(undefined|NaN|null)\b|\[object|Invalid Date|\(\s*\)|01\/01\/1970|^\s*[,v]\s|[,(]$|\sv$).*/gm;
    return texts.flatMap((text) => text.match(wants) ?? []);
  });

for (const [reader, pages] of Object.entries(pagesOf)) {
  test(`no page shows a ${reader} that a record lacks something`, async ({ page, signIn }) => {
    test.setTimeout(20_000 + pages.length * 6000);
    const errors: string[] = [];
    page.on('pageerror', ({ message }) => errors.push(message));
    page.on('console', (message) => {
      if (message.text().startsWith('ERROR')) errors.push(message.text());
    });
    await thinOut(page);
    if (reader !== 'visitor') await signIn(reader as Exclude<keyof typeof pagesOf, 'visitor'>);
    for (const address of pages) {
      await page.goto(`/${address}`);
      await settle(page);
      expect.soft([...errors.splice(0), ...(await wantsOn(page))], address).toEqual([]);
    }
  });
}
