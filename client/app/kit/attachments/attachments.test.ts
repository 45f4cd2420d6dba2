/*
 * Renders the attachment components with their real children and checks what a user would see:
 * picture addresses, icons, links, names and toasts. `show` sets the inputs and waits for
 * rendering, then `picturesIn` reduces the images to the part of the URL that matters. This covers
 * the route from a stored question, through folder selection and format conversion, to the DOM.
 */
import { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Toasts } from '@app/kit/toast/toasts';
import type { Question } from '@model/records/question';
import { AttachedImagesComponent } from './attached-images';
import { AttachedMedicalImagisticsComponent } from './attached-medical-imagistics';
import { AttachedMedicalTestsComponent } from './attached-medical-tests';

async function show<T>(component: Type<T>, inputs: Record<string, unknown>): Promise<HTMLElement> {
  const fixture = TestBed.createComponent(component);
  // The inputs must be set before the first change detection, since children with required inputs
  // depend on them.
  Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
  await fixture.whenStable();
  return fixture.nativeElement as HTMLElement;
}

/**
 * Drops the host and the common path: an address ending in "/media/questions/150x150/id/a.jpg"
 * becomes "150x150/id/a.jpg".
 */
const picturesIn = (element: HTMLElement): (string | undefined)[] =>
  [...element.querySelectorAll('img')].map(({ src }) => src.split('/media/questions/')[1]);

describe('attachments', () => {
  it('the URL of an attached picture contains the id of the question, or of the original if the question is a copy', async () => {
    const files = [{ uuid: 'a.jpg', type: 'image/jpeg' }];
    // An answer doesn't carry the question's id, so the folder has to come from `questionId`.
    const answer = { doctorId: 'doctor', files };
    // Without a type name the copy is not a follow-up, so the original's id is used.
    const copy: Question = { _id: 'copy', files, type: { duplicateQuestionId: 'original' } };
    expect(picturesIn(await show(AttachedImagesComponent, { answer, questionId: 'id' }))).toEqual([
      '150x150/id/a.jpg',
    ]);
    expect(picturesIn(await show(AttachedImagesComponent, { question: copy }))).toEqual([
      '150x150/original/a.jpg',
    ]);
    // With no files, even the heading is left out.
    expect((await show(AttachedImagesComponent, { question: { _id: 'id' } })).textContent).toBe('');
  });

  it('documents and unreadable pictures are shown as icons', async () => {
    const files = [
      { uuid: 'a.doc', type: 'application/msword' },
      { uuid: 'a.heic', type: 'image/heic' },
    ];
    const element = await show(AttachedImagesComponent, { question: { _id: 'id', files } });
    // The HEIC file counts as a picture, so an `<img>` is tried first; the Word document gets its
    // icon straight away.
    expect(picturesIn(element)).toEqual(['150x150/id/a.heic']);
    // Simulates a browser that can't decode the picture.
    element.querySelector('img')!.dispatchEvent(new Event('error'));
    await vi.waitFor(() => expect(picturesIn(element)).toEqual([]));
    expect(element.querySelectorAll('.file.icon')).toHaveLength(2);
  });

  it('a link typed by a patient is clickable only if it is a web address', async () => {
    const medicalTests = ['https://lab.ro/1', 'javascript:alert(1)'].map((uploadLink) => ({ uploadLink }));
    const element = await show(AttachedMedicalTestsComponent, { question: { _id: 'id', medicalTests } });
    expect([...element.querySelectorAll('a')].map(({ href }) => href)).toEqual(['https://lab.ro/1']);
    // The rejected address must still be readable as text.
    expect(element.textContent).toContain('javascript:alert(1)');
  });

  it('medical tests are shown whether they are stored in the old or the new data format', async () => {
    // The first test uses the older format, with nested names and `fileId`, and the second uses
    // the newer one.
    const medicalTests: Question['medicalTests'] = [
      {
        interpretationType: { ro: { name: 'Veche' }, en: { name: 'Old' } },
        files: [{ fileId: 'old.jpg', fileType: 'jpg' }],
      },
      {
        interpretationType: { ro: 'Nouă', en: 'New' },
        files: [{ uuid: 'new.jpg', type: 'image/jpeg' }],
      },
    ];
    const element = await show(AttachedMedicalTestsComponent, { question: { _id: 'id', medicalTests } });
    // The `s` flag lets the dot match line breaks, since the two names are in different sections.
    expect(element.textContent).toMatch(/Veche:.*Nouă:/s);
    // The older JPG file loses its type in the conversion but must still be drawn as a picture.
    expect(picturesIn(element)).toEqual(['150x150/id/old.jpg', '150x150/id/new.jpg']);
  });

  it('copying a link reports an error when the clipboard refuses the text', async () => {
    // The first click succeeds and the second is refused, so one test covers both toasts and their
    // order.
    const writeText = vi.fn().mockResolvedValueOnce(undefined).mockRejectedValueOnce(new Error());
    vi.stubGlobal('navigator', { clipboard: { writeText } });
    const medicalImagistics = [{ uploadLink: 'https://imaging.ro' }];
    const element = await show(AttachedMedicalImagisticsComponent, {
      question: { _id: 'id', medicalImagistics },
    });
    const toasts = TestBed.inject(Toasts);
    const copy = element.querySelector('button')!;
    copy.click();
    copy.click();
    await vi.waitFor(() => expect(toasts.list().map(({ kind }) => kind)).toEqual(['success', 'error']));
    // Restores the real `navigator` for the tests that follow.
    vi.unstubAllGlobals();
  });
});
