/*
 * Translates the differences between two bills into sentences for the patient, beside the new
 * total. Each change is looked up by its item in a table of Romanian texts, and the chosen texts,
 * freed of repetition, go through the `i18n` pipe in the template.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import type { BillChange } from '@model/rules/bill';

/**
 * Shared by several items, so that changes with the same explanation produce identical strings and
 * are told once.
 */
const tariff = 'Tariful doctorului s-a schimbat.';
const interpretation = 'Prețul interpretării s-a schimbat.';
const expiry = 'Conversația a expirat, iar prețul redus nu mai este valabil.';

/**
 * The `Record` type makes the compiler demand an entry for each possible item. Only `changed` is
 * required, as it is the fallback for the other two.
 */
const reasons: Record<BillChange['item'], { changed: string; gone?: string; free?: string }> = {
  freeAnswer: { changed: 'Doctorul răspunde acum gratuit.', gone: 'Doctorul nu mai răspunde gratuit.' },
  question: { changed: tariff },
  followUp: { changed: tariff, gone: expiry },
  practice: { changed: tariff },
  meeting: { changed: tariff },
  followUpMeeting: { changed: tariff, gone: expiry },
  consultation: { changed: tariff },
  characters: {
    changed: 'Extinderea limitei de caractere nu mai este gratuită.',
    free: 'Extinderea limitei de caractere este acum gratuită.',
  },
  priority: {
    changed: 'Prioritizarea nu mai este gratuită.',
    free: 'Prioritizarea este acum gratuită.',
  },
  images: { changed: 'Prețul imaginilor s-a schimbat.' },
  video: { changed: 'Prețul videoclipului s-a schimbat.', gone: 'Doctorul nu mai primește videoclipuri.' },
  medicalTests: { changed: interpretation },
  medicalImagistics: { changed: interpretation },
  code: { changed: 'Codul promoțional are altă valoare.', gone: 'Codul promoțional nu mai este valabil.' },
  practiceCode: {
    changed: 'Codul de discount are altă valoare.',
    gone: 'Codul de discount nu mai este valabil.',
  },
  credits: { changed: 'Creditele tale s-au schimbat.' },
};

/** Tells the patient that nothing was sent, because the price has changed. */
@Component({
  selector: 'changed-bill',
  template: `
    <div class="ui warning message" role="alert" tabindex="-1">
      <b>
        {{ 'Între timp s-a schimbat prețul. Acum ai de plătit' | i18n }}
        <span translate="no">{{ total() }} lei</span>.
      </b>
      @for (reason of reasons(); track reason) {
        <p>{{ reason | i18n }}</p>
      }
      <p>{{ 'Nu s-a trimis și nu s-a plătit nimic. Apasă din nou dacă ești de acord.' | i18n }}</p>
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    .message,
    p {
      margin: 0;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChangedBill {
  readonly changes = input.required<readonly BillChange[]>();
  /**
   * In lei, and printed exactly as given.
   */
  readonly total = input.required<number>();

  /**
   * The set drops equal texts and keeps the order of the changes: if `question` and `practice`
   * both change, the tariff sentence appears once. The template also tracks rows by their text,
   * which relies on unique strings.
   */
  protected readonly reasons = computed(
    () =>
      new Set(
        this.changes().map(({ item, isGone, isFree }) => {
          const { changed, gone, free } = reasons[item];
          // Gone comes before free, and free before changed, each only if the item has such a
          // text. An item `characters` with `isFree` gets its `free` sentence, whereas `images`
          // with `isGone` has no `gone` text and gets `changed`.
          return (isGone && gone) || (isFree && free) || changed;
        }),
      ),
  );
}
