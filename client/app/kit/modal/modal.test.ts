/*
 * Tests how modals share the screen and when they refuse to close. The host has a lower dialog
 * with a file field, an edited textarea and a nested dialog, and beside it an upper one. Each test
 * starts with the lower dialog open. As jsdom lacks the browser's own behaviour, the tests
 * dispatch the `cancel` and `close` events themselves.
 */
import { ChangeDetectionStrategy, Component, viewChild } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { KV_MODAL, KvModalComponent } from './modal';

@Component({
  selector: 'test-host',
  template: `
    <kv-modal #lower (onModalHide)="heard.push('lower hides')">
      <modal-content>
        <input type="file" />
        <textarea class="ng-dirty"></textarea>
        <kv-modal #inner />
      </modal-content>
    </kv-modal>
    <kv-modal #upper (onModalShow)="heard.push('upper shows')" />
  `,
  imports: [...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class TestHost {
  readonly lower = viewChild.required<KvModalComponent>('lower');
  readonly inner = viewChild.required<KvModalComponent>('inner');
  readonly upper = viewChild.required<KvModalComponent>('upper');
  /**
   * Collects the events of both dialogs in one list, to check their order.
   */
  readonly heard: string[] = [];
}

let fixture: ComponentFixture<TestHost>;
let host: TestHost;

beforeEach(async () => {
  // jsdom can't open dialogs.
  Object.assign(HTMLDialogElement.prototype, {
    showModal(this: HTMLDialogElement) {
      this.open = true;
    },
    close(this: HTMLDialogElement) {
      this.open = false;
    },
  });
  fixture = TestBed.createComponent(TestHost);
  await fixture.whenStable();
  host = fixture.componentInstance;
  host.lower().show();
});

describe('when a second dialog opens', () => {
  it('the first dialog closes', () => {
    host.upper().show();
    expect(host.lower().isActive()).toBe(false);
    expect(host.heard).toEqual(['lower hides', 'upper shows']);
  });

  it('the first dialog stays open if the second is inside the first or opens with `allowMultiple`', () => {
    host.upper().show({ allowMultiple: true });
    host.upper().hide();
    // Opens without `allowMultiple`, yet the lower dialog stays, because it contains this one.
    host.inner().show();
    expect([host.lower().isActive(), host.inner().isActive()]).toEqual([true, true]);
  });
});

it('Escape closes a dialog, but a cancelled file choice does not', () => {
  const lower = host.lower();
  // Bubbles up to the dialog, but its target is the input, so it is ignored.
  lower.modal.querySelector('input')!.dispatchEvent(new Event('cancel', { bubbles: true }));
  expect(lower.isActive()).toBe(true);
  // Has to be cancelable, since the handler skips other `cancel` events.
  lower.modal.dispatchEvent(new Event('cancel', { cancelable: true }));
  expect(lower.isActive()).toBe(false);
});

it('a dialog that is closed and reopened at once stays open', () => {
  const lower = host.lower();
  lower.hide();
  lower.show();
  // Stands for the late event of the first closing. It finds the dialog open again and must not
  // hide it.
  lower.modal.dispatchEvent(new Event('close'));
  expect(lower.isActive()).toBe(true);
});

it('a dialog with unsaved text stays open until the user agrees to discard the text', async () => {
  const lower = host.lower();
  // The field already has the class `ng-dirty`; only with a non-blank value does it count as
  // unsaved.
  lower.modal.querySelector('textarea')!.value = 'Febră';
  lower.leave();
  // `leave` only requests the question, which has to be rendered before it can open.
  await fixture.whenStable();
  const dialogs = [...lower.modal.querySelectorAll('dialog')].slice(-1).concat(lower.modal);
  // Closes the question and the dialog below it together, as one Escape may do in Firefox. Only
  // the lower dialog must come back.
  dialogs.forEach((dialog) => dialog.close());
  dialogs.forEach((dialog) => dialog.dispatchEvent(new Event('close')));
  expect(dialogs.map(({ open }) => open)).toEqual([false, true]);
});

it('a dialog doesn’t open after the user has left its screen', () => {
  fixture.nativeElement.remove();
  // Returns before closing other dialogs, so the lower one stays active too.
  host.upper().show();
  expect([host.lower().isActive(), host.upper().isActive()]).toEqual([true, false]);
});
