import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { confirmation } from './confirmation';

@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class Screen {
  readonly confirm = confirmation();
}

test('a question is asked once at a time, and ends with the screen that asks it', async () => {
  // Other tests of the same process may have put their own in place.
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
  // The title asks all that there is to ask, and nothing stands between it and the buttons.
  expect(document.querySelector('modal-content:empty')).not.toBeNull();
  screen.destroy();
  expect(await Promise.all(answers)).toEqual([false, false]);
  expect(document.querySelector('dialog[open]')).toBeNull();
});
