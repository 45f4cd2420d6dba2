import { Type } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { TranslateService } from '@app/i18n/translate.service';
import { FileViewComponent } from './file-view';
import { ImageViewComponent } from './image-view';
import { PdfViewComponent } from './pdf-view';

const image = 'a.jpg';
const pdf = { uuid: 'a.pdf', type: 'application/pdf' };

// What browsers do and the tests' document doesn't.
const nothing = () => undefined;
Object.assign(Element.prototype, { scrollTo: nothing });
Object.assign(HTMLDialogElement.prototype, { showModal: nothing, close: nothing });
/** Everything is in sight at once. */
class AllInSight {
  constructor(private readonly tell: (entries: { isIntersecting: boolean }[]) => void) {}
  observe(): void {
    queueMicrotask(() => this.tell([{ isIntersecting: true }]));
  }
  disconnect = nothing;
}
Object.assign(globalThis, { IntersectionObserver: AllInSight });

function open<Details extends unknown[]>(
  viewer: Type<{ open(...details: Details): void }>,
  ...details: Details
) {
  const fixture = TestBed.createComponent(viewer);
  fixture.detectChanges();
  fixture.componentInstance.open(...details);
  return fixture;
}

/** What an open viewer is headed, which file it offers, and under which name. */
async function offered(fixture: ComponentFixture<unknown>): Promise<string[]> {
  await fixture.whenStable();
  const element = fixture.nativeElement as HTMLElement;
  const link = element.querySelector('a')!;
  const title = element.querySelector('.header')!.textContent.trim();
  return [title, link.href.split('/media/questions/')[1]!, link.download];
}

it.each([
  ['imagine-3.jpg', 'Imagine 3', 'default/own/a.jpg', () => open(ImageViewComponent, 3, image, 'own', false)],
  ['fisier-3.jpg', 'Fișier 3', 'default/own/a.jpg', () => open(ImageViewComponent, 3, image, 'own')],
  [
    'fisier-3.doc',
    'Fișier 3',
    'default/own/a',
    () => open(ImageViewComponent, 3, 'a', 'own', true, null, false, 'application/msword'),
  ],
  ['fișier-2.pdf', 'Fișier 2', 'copied/a.pdf', () => open(FileViewComponent, 2, pdf, 'own', 'copied')],
  ['fisier-2.pdf', 'Fișier 2', 'own/a.pdf', () => open(PdfViewComponent, 2, pdf, 'own')],
])('offers %s under the title "%s"', async (fileName, title, address, viewer) => {
  expect(await offered(viewer())).toEqual([title, address, fileName]);
});

it('names files in the language of the reader', async () => {
  await TestBed.inject(TranslateService).use('en');
  expect(await offered(open(ImageViewComponent, 3, image, 'own', false))).toContain('image-3.jpg');
  expect(await offered(open(FileViewComponent, 2, pdf, 'own'))).toContain('file-2.pdf');
  expect(await offered(open(PdfViewComponent, 2, pdf, 'own'))).toContain('file-2.pdf');
});

it('a document keeps its zoom until the next one, and is never smaller than its frame', async () => {
  const fixture = open(PdfViewComponent, 1, pdf, 'own');
  const element = fixture.nativeElement as HTMLElement;
  const zoomAfter = async (presses: number, name: string) => {
    await fixture.whenStable();
    const button = element.querySelector<HTMLElement>(`[aria-label="${name}"]`)!;
    for (let press = 0; press < presses; press++) button.click();
    await fixture.whenStable();
    return element.querySelector<HTMLElement>('.zoom-frame')!.style.getPropertyValue('--zoom');
  };
  expect(await zoomAfter(3, 'Micșorează')).toBe('1');
  expect(await zoomAfter(3, 'Mărește')).toBe('1.75');
  fixture.componentInstance.open(2, pdf, 'own');
  expect(await zoomAfter(0, 'Mărește')).toBe('1.75');
});

it('two fingers zoom a picture by as much as they move apart', async () => {
  const fixture = open(ImageViewComponent, 1, image, 'own');
  await fixture.whenStable();
  const frame = (fixture.nativeElement as HTMLElement).querySelector<HTMLElement>('.zoom-frame')!;
  const zoomAt = async (type: string, ...heights: number[]) => {
    const touches = heights.map((clientY) => ({ clientX: 0, clientY }));
    frame.dispatchEvent(Object.assign(new Event(type, { cancelable: true }), { touches }));
    await fixture.whenStable();
    return frame.style.getPropertyValue('--zoom');
  };
  expect(await zoomAt('touchstart', 100, 200)).toBe('1');
  expect(await zoomAt('touchmove', 50, 250)).toBe('2');
  expect(await zoomAt('touchend', 50)).toBe('2');
  expect(await zoomAt('touchstart', 50, 250)).toBe('2');
  expect(await zoomAt('touchmove', 140, 160)).toBe('1');
});
