/*
 * Mounts three accordions on one page and checks them through the `<details>` elements they
 * render. The host binds only the first item's `active` to a signal, which lets the tests drive
 * the item from the outside and watch changes come back. Each test gets a new host from `open`, so
 * no state passes between tests.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { KvAccordionComponent, KvAccordionItemComponent } from './accordion';

@Component({
  selector: 'test-host',
  template: `
    <sm-accordion>
      <sm-accordion-item [(active)]="first"><b class="accordion-title">1</b></sm-accordion-item>
      <sm-accordion-item><b class="accordion-title">2</b></sm-accordion-item>
    </sm-accordion>
    <sm-accordion [exclusive]="false">
      <sm-accordion-item><b class="accordion-title">3</b></sm-accordion-item>
    </sm-accordion>
    <sm-accordion>
      <sm-accordion-item><b class="accordion-title">4</b></sm-accordion-item>
    </sm-accordion>
  `,
  imports: [KvAccordionComponent, KvAccordionItemComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class TestHost {
  readonly first = signal(false);
}

describe('accordion', () => {
  async function open() {
    const fixture = TestBed.createComponent(TestHost);
    await fixture.whenStable();
    const items = [...(fixture.nativeElement as HTMLElement).querySelectorAll('details')];
    return { fixture, items };
  }

  it('opening an item of one accordion does not close the items of another accordion', async () => {
    const { items } = await open();
    // Items 1 and 2 share the name of their accordion, item 3 has no name because its accordion is
    // not exclusive, and item 4 has the name of a different accordion.
    const [one, two, three, four] = items.map((item) => item.getAttribute('name'));
    expect(one).toBeTruthy();
    expect(two).toBe(one);
    expect(three).toBeNull();
    expect(four).not.toBe(one);
  });

  it('setting `active` opens a section, and closing the section resets `active`', async () => {
    const { fixture, items } = await open();
    fixture.componentInstance.first.set(true);
    // The new signal value reaches the DOM only after change detection has run.
    await fixture.whenStable();
    expect(items[0]!.open).toBe(true);

    items[0]!.open = false;
    // The browser fires `toggle` some time after `open` changes, so the signal can't be checked
    // immediately.
    await vi.waitFor(() => expect(fixture.componentInstance.first()).toBe(false));
  });
});
