/*
 * Tests the doctor select through a host with two lists: "One" has no form control and emits each
 * choice, while "Many" writes ids to a control that starts with Ema. Each test calls `open` for a
 * fresh page and uses its `choose` helper to type a name, click the matching option and read the
 * labels left in the field.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import type { User } from '@model/records/user';
import { DoctorSelect } from './doctor-select';

/**
 * The id is the first name in lower case, so choosing "Dan" must yield "dan".
 */
const called = (firstName: string, category = 'Cardiologie'): User => ({
  _id: firstName.toLowerCase(),
  roles: ['doctor'],
  doctorProfile: { firstName, lastName: 'Pop', category },
});
const doctors = ['Ana', 'Dan', 'Ema'].map((name) => called(name));

@Component({
  selector: 'test-host',
  template: `
    <doctor-select placeholder="One" [doctors]="doctors()" (picked)="picked.push($event._id)" />
    <doctor-select placeholder="Many" [doctors]="doctors()" [control]="chosen" />
  `,
  imports: [DoctorSelect],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class TestHost {
  readonly doctors = signal(doctors);
  readonly picked: string[] = [];
  readonly chosen = new FormControl<readonly string[]>(['ema'], { nonNullable: true });
}

describe('doctor-select', () => {
  async function open() {
    const fixture = TestBed.createComponent(TestHost);
    const page = fixture.nativeElement as HTMLElement;
    document.body.append(page);
    await fixture.whenStable();
    const choose = async (list: string, ...names: string[]) => {
      const field = page.querySelector<HTMLInputElement>(`input[aria-label="${list}"]`)!;
      for (const name of names) {
        field.value = name;
        field.dispatchEvent(new Event('input'));
        await vi.waitFor(() => {
          const options = [...page.querySelectorAll<HTMLElement>('[role=option]')];
          // Until the option is rendered, the assertion lets `click` throw, and `waitFor` tries
          // again.
          options.find(({ textContent }) => textContent.includes(name))!.click();
        });
        await fixture.whenStable();
      }
      return [...field.closest('ng-select')!.querySelectorAll('.ng-value-label')].map((label) =>
        label.textContent.trim(),
      );
    };
    return { host: fixture.componentInstance, page, choose };
  }

  it('without a form control, the field is cleared after each selection, so that the next doctor can be selected', async () => {
    const { host, choose } = await open();
    expect(await choose('One', 'Dan')).toEqual([]);
    // Dan is chosen a second time on purpose: a field that kept its value would not report the
    // same doctor again.
    expect(await choose('One', 'Dan', 'Ana')).toEqual([]);
    expect(host.picked).toEqual(['dan', 'dan', 'ana']);
  });

  it('in a list of a thousand doctors, the search finds the last one', async () => {
    const { host, page, choose } = await open();
    // Even numbers are urologists and odd ones ORL, 500 each. With rows sorted by specialty, the
    // first 12 therefore share one group.
    const thousand = Array.from({ length: 1000 }, (_, n) => called(`Nr${n}`, n % 2 ? 'ORL' : 'Urologie'));
    host.doctors.set(thousand);
    await choose('One', 'Nr999');
    page
      .querySelector<HTMLInputElement>('input[aria-label="One"]')!
      .dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
    await vi.waitFor(() => expect(page.querySelector('[role=option]')).toBeTruthy());
    expect(host.picked).toEqual(['nr999']);
    // Far fewer than a thousand options may be rendered after reopening the list.
    expect(page.querySelectorAll('[role=option]').length).toBeLessThan(50);
    expect(page.querySelectorAll('[role=group]')).toHaveLength(1);
  });

  it('with a form control, several doctors can be selected and deselected', async () => {
    const { host, choose } = await open();
    expect(await choose('Many', 'Ana', 'Dan')).toEqual(['Ema Pop', 'Ana Pop', 'Dan Pop']);
    // Clicking a selected doctor deselects it, and the others keep their order.
    expect(await choose('Many', 'Ema')).toEqual(['Ana Pop', 'Dan Pop']);
    expect(host.chosen.value).toEqual(['ana', 'dan']);
  });
});
