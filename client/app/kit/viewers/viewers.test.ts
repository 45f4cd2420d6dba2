import { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@app/i18n/translate.service';
import { AttachedImagesComponent } from '@app/kit/attachments/attached-images';
import { ReportFilesComponent } from '@app/kit/attachments/report-files';
import type { Question, QuestionFile } from '@model/records/question';

// The test environment lacks these methods.
const nothing = () => undefined;
Object.assign(Element.prototype, { scrollTo: nothing });
Object.assign(HTMLDialogElement.prototype, { showModal: nothing, close: nothing });
/**
 * Reports visibility for whatever is observed, so content that waits to be scrolled into view
 * appears without a real layout.
 */
class AllVisible {
  constructor(private readonly tell: (entries: { isIntersecting: boolean }[]) => void) {}
  observe(): void {
    // Deferred to a microtask, so the callback runs after the code that called `observe` has
    // finished, as with a real observer.
    queueMicrotask(() => this.tell([{ isIntersecting: true }]));
  }
  disconnect = nothing;
}
Object.assign(globalThis, { IntersectionObserver: AllVisible });

const image = { uuid: 'a.jpg', type: 'image/jpeg' };
const pdf = { uuid: 'a.pdf', type: 'application/pdf' };
/**
 * The two ids differ so that the expected paths show which one is used: files are looked for under
 * `original`, not `copy`.
 */
const question: Question = { _id: 'copy', type: { duplicateQuestionId: 'original' } };

/**
 * Sets the inputs before the first wait, so required inputs have values when the component first
 * renders. It then opens the last file; a test that needs a certain viewer puts that file at the
 * end.
 */
async function open(component: Type<unknown>, inputs: Record<string, unknown>) {
  const fixture = TestBed.createComponent(component);
  Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
  await fixture.whenStable();
  const element = fixture.nativeElement as HTMLElement;
  // A static list taken before a viewer opens, so `openFirst` still clicks the original button
  // later.
  const files = element.querySelectorAll<HTMLElement>('.grid button');
  const openFile = async (file: HTMLElement) => {
    file.click();
    await fixture.whenStable();
  };
  await openFile([...files].at(-1)!);
  return { fixture, element, openFirst: () => openFile(files[0]!) };
}

const openAttached = (...files: QuestionFile[]) =>
  open(AttachedImagesComponent, { question: { ...question, files } });
const openReport = (...files: QuestionFile[]) => open(ReportFilesComponent, { question, files });

/** Returns the open viewer's title, file path and download name. */
function offered({ element }: { element: HTMLElement }): string[] {
  // Searches inside one fixture's element, which lets a test create several components without
  // mixing up their viewers.
  const link = element.querySelector('a')!;
  const title = element.querySelector('.header')!.textContent.trim();
  return [title, link.href.split('/media/questions/')[1]!, link.download];
}

it("the viewer shows a file's title, and offers the file for download", async () => {
  const word = { uuid: 'a', type: 'application/msword' };
  expect(offered(await openAttached(pdf, image))).toEqual([
    'Imagine 2',
    'default/original/a.jpg',
    'imagine-2.jpg',
  ]);
  expect(offered(await openAttached({ uuid: 'a' }))).toEqual([
    'Fișier 1',
    'default/original/a',
    'fisier-1.jpg',
  ]);
  // The download extension follows the MIME type even though the title calls the file an image.
  expect(offered(await openAttached(word))).toEqual(['Imagine 1', 'default/original/a', 'imagine-1.doc']);
  // A PDF is addressed directly in the question's folder, without the `default/` part that the
  // other files have.
  expect(offered(await openAttached(image, pdf))).toEqual(['Fișier 2', 'original/a.pdf', 'fisier-2.pdf']);
  expect(offered(await openReport(image))).toEqual(['Fișier 1', 'default/original/a.jpg', 'fisier-1.jpg']);
  expect(offered(await openReport(image, pdf))).toEqual(['Fișier 2', 'original/a.pdf', 'fișier-2.pdf']);
});

it('downloaded files have names in the current language', async () => {
  // The language and its texts are awaited before the components exist, because the viewers read
  // translations once, at the moment of opening.
  const translate = TestBed.inject(TranslateService);
  await translate.use('en');
  await translate.loadAll();
  expect(offered(await openAttached(image))).toContain('image-1.jpg');
  expect(offered(await openAttached(pdf))).toContain('file-1.pdf');
  expect(offered(await openReport(pdf))).toContain('file-1.pdf');
});

it('a PDF document opens with the zoom that the user chose for the previous document', async () => {
  // The second document is opened first, which leaves the first one for `openFirst` to open
  // afterwards.
  const { fixture, element, openFirst } = await openAttached({ ...pdf, uuid: 'first' }, pdf);
  // With 0 presses it only reads the current zoom.
  const zoomAfter = async (presses: number, name: string) => {
    await fixture.whenStable();
    const button = element.querySelector<HTMLElement>(`[aria-label="${name}"]`)!;
    for (let press = 0; press < presses; press++) button.click();
    await fixture.whenStable();
    return element.querySelector<HTMLElement>('.zoom-frame')!.style.getPropertyValue('--zoom');
  };
  // Zooming out stops at 1, so three presses leave it unchanged.
  expect(await zoomAfter(3, 'Micșorează')).toBe('1');
  // Three presses add 0.75 in total.
  expect(await zoomAfter(3, 'Mărește')).toBe('1.75');
  await openFirst();
  expect(await zoomAfter(0, 'Mărește')).toBe('1.75');
});

it('a pinch zooms a picture in proportion to the distance between the fingers', async () => {
  const { fixture, element } = await openAttached(image);
  const frame = element.querySelector<HTMLElement>('.zoom-frame')!;
  // All touches share `clientX` 0, so the distance between two fingers is simply the difference of
  // their heights.
  const zoomAt = async (type: string, ...heights: number[]) => {
    const touches = heights.map((clientY) => ({ clientX: 0, clientY }));
    frame.dispatchEvent(Object.assign(new Event(type, { cancelable: true }), { touches }));
    await fixture.whenStable();
    return frame.style.getPropertyValue('--zoom');
  };
  expect(await zoomAt('touchstart', 100, 200)).toBe('1');
  // The distance grows from 100 to 200, which doubles the zoom.
  expect(await zoomAt('touchmove', 50, 250)).toBe('2');
  // One remaining finger ends the pinch but keeps the zoom.
  expect(await zoomAt('touchend', 50)).toBe('2');
  // A new pinch only sets the starting distance, so the zoom doesn't jump.
  expect(await zoomAt('touchstart', 50, 250)).toBe('2');
  // The distance falls from 200 to 20, which would give 2 × 20 / 200 = 0.2, but the zoom is held
  // at 1.
  expect(await zoomAt('touchmove', 140, 160)).toBe('1');
});
