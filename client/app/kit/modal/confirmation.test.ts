/*
 * Checks that two calls in a row share one dialog and one answer, and that destroying the calling
 * component closes the dialog with the answer false.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { confirmation } from './confirmation';

@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class Screen {
  readonly confirm = confirmation();
}

test('repeated clicks open only one confirmation dialog', async () => {
  // jsdom can't open dialogs.
  Object.assign(HTMLDialogElement.prototype, {
    showModal(this: HTMLDialogElement) {
      this.open = true;
    },
    close(this: HTMLDialogElement) {
      this.open = false;
    },
  });
  const screen = TestBed.createComponent(Screen);
  const texts = { title: 'Ești sigur?', yes: 'Șterge' };
  const answers = [screen.componentInstance.confirm(texts), screen.componentInstance.confirm(texts)];
  expect(document.querySelectorAll('dialog[open]')).toHaveLength(1);
  // Without text, icon or warning, the content element must have no child elements or text at all.
  expect(document.querySelector('modal-content:empty')).not.toBeNull();
  // Hiding the dialog emits the answer while `isConfirmed` is still false.
  screen.destroy();
  expect(await Promise.all(answers)).toEqual([false, false]);
  expect(document.querySelector('dialog[open]')).toBeNull();
});
