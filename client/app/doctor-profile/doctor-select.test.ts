import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import type { User } from '@model/records/user';
import { DoctorSelect } from './doctor-select';

const doctors = ['Ana', 'Dan', 'Ema'].map((firstName): User => ({
  _id: firstName.toLowerCase(),
  roles: ['doctor'],
  doctorProfile: { firstName, lastName: 'Pop', category: 'Cardiologie' },
}));

@Component({
  selector: 'test-host',
  template: `
    <doctor-select placeholder="One" [doctors]="doctors" (picked)="picked.push($event._id)" />
    <doctor-select placeholder="Many" multiple [doctors]="doctors" [control]="chosen" />
  `,
  imports: [DoctorSelect],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class TestHost {
  readonly doctors = doctors;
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
          options.find(({ textContent }) => textContent.includes(name))!.click();
        });
        await fixture.whenStable();
      }
      return [...field.closest('ng-select')!.querySelectorAll('.ng-value-label')].map((label) =>
        label.textContent.trim(),
      );
    };
    return { host: fixture.componentInstance, choose };
  }

  it('tells who was picked, and is empty again', async () => {
    const { host, choose } = await open();
    expect(await choose('One', 'Dan')).toEqual([]);
    expect(await choose('One', 'Dan', 'Ana')).toEqual([]);
    expect(host.picked).toEqual(['dan', 'dan', 'ana']);
  });

  it('keeps the ids of several, each of whom goes again at a second press', async () => {
    const { host, choose } = await open();
    expect(await choose('Many', 'Ana', 'Dan')).toEqual(['Ema Pop', 'Ana Pop', 'Dan Pop']);
    expect(await choose('Many', 'Ema')).toEqual(['Ana Pop', 'Dan Pop']);
    expect(host.chosen.value).toEqual(['ana', 'dan']);
  });
});
