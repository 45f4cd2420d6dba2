/*
 * Checks the label, notes and accessibility attributes of form fields in a small host form. The
 * email field has a hint and its own text for a missing value; the years field has a limit and
 * shows errors at once. Each test starts with open(), which renders the host and returns both
 * inputs with helpers for typing and for reading the notes. Rendering is asynchronous, so tests
 * wait for the fixture before they look at its result.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { FormField } from './form-field';
import { emailAddress, showErrors } from './form-rules';

/**
 * Creates a new form on each call, because some tests replace the form with an untouched one. The
 * years control starts out valid, since the pattern rule accepts an empty value.
 */
const newForm = () =>
  new FormGroup({
    email: new FormControl('', { validators: [Validators.required, emailAddress] }),
    years: new FormControl('', { validators: Validators.pattern(/^\d+$/) }),
  });

@Component({
  selector: 'test-host',
  template: `
    <form [formGroup]="form()">
      <form-field label="E-mail" icon="mail" [hint]="hint()" [errors]="{ required: 'Missing' }">
        <input id="address" formControlName="email" />
      </form-field>
      <form-field errorsAtOnce label="Years" [limit]="3"><input formControlName="years" /></form-field>
    </form>
  `,
  imports: [ReactiveFormsModule, FormField],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class TestHost {
  readonly form = signal(newForm());
  readonly hint = signal('Your own');
}

describe('form-field', () => {
  async function open() {
    const fixture = TestBed.createComponent(TestHost);
    const element = fixture.nativeElement as HTMLElement;
    // Focus and getElementById only work for elements that are in the document.
    document.body.append(element);
    await fixture.whenStable();
    const [email, years] = element.querySelectorAll('input');
    const type = async (input: HTMLInputElement, text: string) => {
      // Setting the value from code fires no event, so the input event is sent by hand. It has to
      // bubble, because the form field listens on its host element.
      input.value = text;
      input.dispatchEvent(new Event('input', { bubbles: true }));
      await fixture.whenStable();
    };
    // Follows aria-describedby to the notes, as a screen reader does. This expects a single id in
    // the attribute.
    const notes = (input: HTMLInputElement) =>
      document.getElementById(input.getAttribute('aria-describedby')!)!.textContent!.trim();
    return { fixture, element, email: email!, years: years!, type, notes };
  }

  it('errors appear when the user leaves the field', async () => {
    const { fixture, email, type, notes } = await open();
    expect(email.labels![0]!.textContent).toBe('E-mail');
    // The input keeps the id from the template, while its name comes from the control's path and
    // its placeholder from the label.
    expect([email.id, email.name, email.placeholder]).toEqual(['address', 'email', 'E-mail']);
    expect(email.getAttribute('aria-required')).toBe('true');

    await type(email, 'ana');
    // The control is already invalid, but it isn't touched before the blur, so only the hint
    // shows.
    expect(notes(email)).toBe('Your own');
    expect(email.getAttribute('aria-invalid')).toBe('false');
    email.dispatchEvent(new Event('blur'));
    await fixture.whenStable();
    expect(notes(email)).toContain('Adresa de e-mail nu este validă');
    expect(email.getAttribute('aria-invalid')).toBe('true');
    await type(email, '');
    // The host's own text for this rule replaces the default one.
    expect(notes(email)).toContain('Missing');
    await type(email, 'ana@example.org');
    expect(notes(email)).toBe('Your own');
  });

  it('when the user clicks outside a field, its errors and a new hint appear only after the mouse button is released', async () => {
    const { fixture, element, email, type, notes } = await open();
    // With 1, presses the mouse button outside the field, which takes the focus away; with 0,
    // releases it.
    const pressOutside = async (buttons: number) => {
      dispatchEvent(new MouseEvent(buttons ? 'pointerdown' : 'pointerup', { buttons }));
      if (buttons) email.blur();
      await fixture.whenStable();
    };
    for (const [text, mistake] of [
      ['', 'Missing'],
      ['ana', 'Adresa de e-mail nu este validă'],
    ] as const) {
      // The controls of a new form are untouched, so the error from the previous round disappears.
      fixture.componentInstance.form.set(newForm());
      await fixture.whenStable();
      email.focus();
      if (text) await type(email, text);
      expect(notes(email)).toBe('Your own');
      await pressOutside(1);
      expect(notes(email)).toBe('Your own');
      await pressOutside(0);
      expect(notes(email)).toContain(mistake);
    }
    await pressOutside(1);
    // The mouse button is still down, so the new hint has to wait for the release.
    fixture.componentInstance.hint.set('Another');
    await fixture.whenStable();
    expect(notes(email)).toContain('Your own');
    await pressOutside(0);
    expect(notes(email)).toContain('Another');

    fixture.componentInstance.form.set(newForm());
    await fixture.whenStable();
    showErrors(fixture.componentInstance.form(), element);
    await fixture.whenStable();
    expect(notes(email)).toContain('Missing');
    // A pristine control shows its message only when touched, so showErrors has to touch the
    // controls without marking them as edited.
    expect(fixture.componentInstance.form().pristine).toBe(true);
  });

  it('screen readers announce errors after typing, not during typing', async () => {
    const { fixture, element, years, type } = await open();
    const mistake = () => element.querySelector('.field-error');
    // A message is announced only inside a live region, and the field drops aria-live while a
    // wrong value is being typed.
    const isReadOut = () => !!mistake()!.closest('[aria-live]');
    // This rule has a default text, as the first test shows. It applies from the next change of
    // the value, which type() causes.
    fixture.componentInstance.form().controls.years.addValidators(emailAddress);
    years.focus();
    // Enter fires a `change` event, although the field keeps the focus.
    for (const end of [
      () => years.dispatchEvent(new Event('change', { bubbles: true })),
      () => years.blur(),
    ]) {
      await type(years, 'x');
      const typed = mistake();
      expect(isReadOut()).toBe(false);
      end();
      await fixture.whenStable();
      expect(isReadOut()).toBe(true);
      // Has to be a new element, because a live region announces what is added to it.
      expect(mistake()).not.toBe(typed);
    }

    // Leaves years as the only wrong field, so showErrors has to focus that one.
    fixture.componentInstance.form().controls.email.setValue('ana@example.org');
    await fixture.whenStable();
    const focused = vi.fn();
    years.addEventListener('focus', focused);
    // The second call has to fire a focus event again, although the field already has the focus.
    for (let times = 1; times <= 2; times++) {
      showErrors(fixture.componentInstance.form(), element);
      expect(focused).toHaveBeenCalledTimes(times);
    }
  });

  it('the form gets text from password managers that fire only a `change` event', async () => {
    const { fixture, email } = await open();
    email.value = 'ana@example.org';
    // Angular updates a text control on input, not on change. The form field sees that the
    // control's value differs from the input's, and sends the input event itself.
    email.dispatchEvent(new Event('change', { bubbles: true }));
    expect(fixture.componentInstance.form().value.email).toBe('ana@example.org');
  });

  it('a field can show errors and the number of characters while the user is typing', async () => {
    const { years, type, notes } = await open();
    expect([years.maxLength, notes(years)]).toEqual([3, '0/3']);
    expect(years.getAttribute('aria-invalid')).toBe('false');
    await type(years, 'x');
    // One wrong character is enough here, without leaving the field, because of errorsAtOnce.
    expect(years.getAttribute('aria-invalid')).toBe('true');
    expect(notes(years)).toContain('1/3');
  });

  it('after the form is replaced, the errors of the new controls appear', async () => {
    const { fixture, element, email, notes } = await open();
    // The input elements stay while their controls are replaced, so the field has to switch to the
    // events and errors of the new control.
    fixture.componentInstance.form.set(newForm());
    await fixture.whenStable();
    showErrors(fixture.componentInstance.form(), element);
    await fixture.whenStable();
    expect(notes(email)).toContain('Missing');
    expect(document.activeElement).toBe(email);
  });
});
