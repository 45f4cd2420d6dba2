/*
 * Draws the bar at the top of a page, with a way back and the title. The way back is normally a
 * router link to a fixed address. If the parent asks for `stepsBack` and the tab has earlier
 * entries, a button that uses the browser's history takes its place.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/**
 * Both variants render the same `name` template, so the icon and the hidden label can't differ.
 * The inline padding centres the content: in a bar 1000px wide with a `--width` of 600px, it is
 * 200px on each side, but never less than `--gap`.
 */
@Component({
  selector: 'back-bar',
  host: { class: 'not-printed' },
  template: `
    @if (stepsBack() && hasHistory) {
      <button type="button" class="plain-button way-back" (click)="stepBack()">
        <ng-container [ngTemplateOutlet]="name" />
      </button>
    } @else {
      <a class="way-back" [routerLink]="link()"><ng-container [ngTemplateOutlet]="name" /></a>
    }
    <ng-template #name>
      <i class="arrow left icon" aria-hidden="true"></i>
      <span class="visually-hidden">{{ 'Înapoi' | i18n }}</span>
    </ng-template>
    <h1>{{ title() }}</h1>
  `,
  styles: `
    :host {
      --width: var(--reading-width);
      display: flex;
      align-items: center;
      gap: 0.25rem;
      margin-block: -1rem 1rem;
      padding-inline: max(var(--gap), (100% - var(--width)) / 2);
      border-bottom: 1px solid var(--line);
      background: var(--surface);
    }
    :host(.wide) {
      --width: var(--page-width);
    }
    .way-back {
      flex: none;
      justify-content: center;
      width: var(--touch);
      margin-left: calc((1.25rem - var(--touch)) / 2);
    }
    .icon {
      font-size: 1.25rem;
    }
    h1 {
      min-width: 0;
      margin: 0;
      padding-block: 0.5rem;
      font-size: var(--text-large);
    }
  `,
  imports: [NgTemplateOutlet, RouterLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BackBar {
  /** Null disables the link. */
  readonly link = input.required<string | null>();
  /** The link goes back in the browser's history, unless the tab has no history. */
  readonly stepsBack = input(false, { transform: booleanAttribute });
  /** Expects translated text. */
  readonly title = input.required<string>();

  /**
   * The current page counts as an entry, so a newly opened tab has a length of 1 and gets the
   * link. The value is read once, when the bar is created.
   */
  protected readonly hasHistory = history.length > 1;
  protected readonly stepBack = () => history.back();
}
