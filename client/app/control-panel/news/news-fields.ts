/*
 * Provides the fields for the texts of a news item and the function that builds their form. The
 * parent creates the form and passes it in, so it owns the values, resets and saving, while this
 * component only edits them. The one state kept here is which tab is open.
 */
import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { SafeHtmlPipe } from '@app/pipes/safe-html.pipe';

/**
 * The controls hold strings, not null, so the texts can go to a server call without a check.
 */
export type NewsForm = FormGroup<Record<'title' | 'meta' | 'content', FormControl<string>>>;

/**
 * Each call builds new controls. Two forms on one page, such as one for adding and one for
 * editing, therefore do not share text.
 */
export const newsForm = (): NewsForm =>
  new FormGroup({ title: textControl(), meta: textControl(), content: textControl() });

@Component({
  selector: 'news-fields',
  template: `
    <div class="ui form" [formGroup]="form()">
      <form-field label="Titlu"><input formControlName="title" autocomplete="off" /></form-field>
      <form-field label="Meta"><input formControlName="meta" autocomplete="off" /></form-field>
      <div class="tabs">
        @for (tab of ['HTML', 'Preview']; track tab) {
          <button
            type="button"
            [attr.aria-current]="isPreview() === (tab === 'Preview') ? 'true' : null"
            (click)="isPreview.set(tab === 'Preview')"
          >
            {{ tab }}
          </button>
        }
      </div>
      @if (!isPreview()) {
        <form-field label="Conținut" labelInside placeholder="Adaugă HTML">
          <textarea rows="4" formControlName="content"></textarea>
        </form-field>
      } @else if (form().value.content; as content) {
        <div class="preview" [innerHTML]="content | safeHtml"></div>
      } @else {
        <p class="preview"><i>Empty</i></p>
      }
    </div>
  `,
  styles: `
    .tabs {
      margin-bottom: 0.75rem;
    }
    .preview {
      min-height: 7rem;
      overflow-wrap: anywhere;
    }
  `,
  imports: [FormField, ReactiveFormsModule, SafeHtmlPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NewsFields {
  readonly form = input.required<NewsForm>();
  /**
   * Opening the preview removes the textarea from the page, but the text stays in the form control
   * and is there again on return. With no content, the preview shows a placeholder instead.
   */
  protected readonly isPreview = signal(false);
}
