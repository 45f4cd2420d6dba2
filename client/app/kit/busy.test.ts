/*
 * Clicks a busy button while it is busy, after the signal has turned false, and after the next
 * render. Only the last click may reach the handler.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BusyDirective } from './busy';

@Component({
  template: '<button type="button" [busy]="payment" (click)="pay()">Plătește</button>',
  imports: [BusyDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class PaymentButton {
  readonly payment = { isBusy: signal(true) };
  readonly pay = vi.fn();
}

test('a button ignores clicks until its spinner has disappeared', async () => {
  const fixture = TestBed.createComponent(PaymentButton);
  const screen = fixture.componentInstance;
  await fixture.whenStable();
  const button = fixture.nativeElement.querySelector('button');
  button.click();
  screen.payment.isBusy.set(false);
  // No longer busy, but the loading class stays on the button until the next render, so the
  // directive still blocks this click.
  button.click();
  expect(screen.pay).not.toHaveBeenCalled();
  await fixture.whenStable();
  button.click();
  expect(screen.pay).toHaveBeenCalledOnce();
});
