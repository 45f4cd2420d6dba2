/*
 * Shows a text under a heading, with a button that copies it. A parent can project its own
 * content: button elements land beside the copy button, and the rest goes between the heading and
 * the text.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { clipboard } from '@app/kit/clipboard';

/**
 * The quoted text is marked as Romanian whatever the language of the interface. The pre-line style
 * keeps its line breaks, which HTML would otherwise collapse into spaces.
 */
@Component({
  selector: 'unsent-text',
  template: `
    <section class="ui segment">
      <h2>{{ heading() }}</h2>
      <ng-content />
      <blockquote lang="ro">{{ text() }}</blockquote>
      <div class="form-actions">
        <ng-content select="button" />
        <button type="button" class="ui button" (click)="copyText()">
          <i class="copy icon" aria-hidden="true"></i> {{ 'Copiază textul' | i18n }}
        </button>
      </div>
    </section>
  `,
  styles: `
    :host {
      display: block;
      margin-top: 1rem;
    }
    h2 {
      margin-top: 0;
    }
    /* A click just after the buttons appear was meant for what they have replaced. */
    .form-actions {
      animation: unclickable 1ms 0.7s backwards;
    }
    blockquote {
      margin: 0 0 1rem;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UnsentText {
  readonly heading = input.required<string>();
  readonly text = input.required<string>();

  private readonly copy = clipboard();
  private readonly translate = inject(TranslateService);

  /**
   * Reads the text at the time of the click, so a changed input is copied in its current form.
   */
  protected copyText(): void {
    void this.copy(this.text(), this.translate.instant('Textul a fost copiat.'));
  }
}
