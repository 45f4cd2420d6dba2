/*
 * Supplies the fixed text of the step about choosing a doctor, with the heading passed to
 * dialog-step and the paragraphs projected into it.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { DialogStep } from './dialog-step';

/**
 * The sentences are cut around the bold words, and each fragment is translated separately, so
 * changing one means checking its neighbours.
 */
@Component({
  selector: 'choose-doctor-step',
  template: `
    <dialog-step [heading]="'Alege un doctor' | i18n">
      <p>
        {{ 'Poți să cauți doctorii după' | i18n }} <strong>{{ 'specialitatea medicală' | i18n }}</strong>
        {{ 'și să vezi' | i18n }} <strong>{{ 'profilele' | i18n }}</strong> {{ 'acestora' | i18n }}.
      </p>
      <p>
        {{ 'Folosește opțiunea' | i18n }} - <strong>{{ 'Nu cunoști specialitatea?' | i18n }}</strong> -
        {{ 'dacă nu ești sigur de ce specialitate ai nevoie.' | i18n }}
      </p>
    </dialog-step>
  `,
  imports: [TranslatePipe, DialogStep],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChooseDoctorStep {}
