import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/**
 * Heads a screen that another one leads to: the way back, and what the screen is called. With the class "wide" it is
 * as wide as a "ui container", otherwise as a "ui text container".
 */
@Component({
  selector: 'back-bar',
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
      {{ 'Înapoi' | i18n }}
    </ng-template>
    <h1>{{ title() }}</h1>
  `,
  styles: `
    /* As wide as what stands under it. */
    :host {
      --width: var(--reading-width);
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: 0 1rem;
      margin-bottom: 1rem;
      padding-inline: max(1rem, (100% - var(--width)) / 2);
      border-bottom: 1px solid var(--line);
      background: var(--surface);
    }
    :host(.wide) {
      --width: var(--page-width);
    }
    h1 {
      /* A long title has a line of its own before its words break. */
      flex: 1;
      margin: 0;
      font-size: var(--text-large);
      text-align: right;
      overflow-wrap: break-word;
    }
  `,
  imports: [NgTemplateOutlet, RouterLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BackBar {
  /** Null while the user has something to finish here first. */
  readonly link = input.required<string | null>();
  /** Goes to wherever the user came from. The link is for who opened this screen first. */
  readonly stepsBack = input(false, { transform: booleanAttribute });
  /** Translated already. */
  readonly title = input.required<string>();

  protected readonly hasHistory = history.length > 1;
  protected readonly stepBack = () => history.back();
}
