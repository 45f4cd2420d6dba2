/*
 * Draws a pulsing outline of a doctor's page, to be shown while the doctor is still loading: a
 * round portrait, a header and four blocks of lines. It holds no data and loads nothing itself.
 * The inputs only adapt the frame, so that it can have a centred header, a close link or the look
 * of a preview.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { CloseLink } from './close-link';

/**
 * The shapes are hidden from screen readers, which get the single status text instead. The radius
 * of 0.45rem is half the line height of 0.9rem, so the lines have round ends. The animation
 * alternates, so the opacity moves back and forth without a jump.
 */
@Component({
  selector: 'awaited-doctor',
  template: `
    <article class="ui segment" [class.preview]="isPreview()">
      @if (isClosable()) {
        <close-link [inCorner]="isComputer()" />
      }
      <p class="visually-hidden" role="status">{{ 'Se încarcă ...' | i18n }}</p>
      <header aria-hidden="true" [class.centred]="isCentred()">
        <div class="awaited portrait"></div>
        <div class="who">
          <div class="awaited title"></div>
          <div class="awaited"></div>
          <div class="awaited"></div>
        </div>
      </header>
      <div class="content" aria-hidden="true">
        <div class="columns">
          @for (section of [0, 1, 2, 3]; track section) {
            <div>
              <div class="awaited title"></div>
              <div class="awaited"></div>
              <div class="awaited"></div>
              <div class="awaited"></div>
            </div>
          }
        </div>
      </div>
    </article>
  `,
  styleUrl: './page-frame.css',
  styles: `
    .content {
      overflow: hidden;
    }
    .awaited {
      width: 85%;
      height: 0.9rem;
      margin: 0 0 0.85rem;
      border-radius: 0.45rem;
      background: var(--line);
      animation: breathe 1s ease-in-out infinite alternate;
    }
    .awaited.title {
      width: 55%;
      height: 1.35rem;
    }
    .awaited.portrait {
      flex: none;
      width: 150px;
      height: 150px;
      margin: 0;
      border-radius: 50%;
    }
    .centred .awaited {
      margin-inline: auto;
    }
    @keyframes breathe {
      to {
        opacity: 0.5;
      }
    }
  `,
  imports: [TranslatePipe, CloseLink],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AwaitedDoctor {
  protected readonly isComputer = inject(BreakpointService).isComputer;

  readonly isCentred = input(false);
  /**
   * Thanks to booleanAttribute, the bare attribute without a value also counts as true. The other
   * two inputs have no such transform and need a boolean binding.
   */
  readonly isClosable = input(false, { transform: booleanAttribute });
  readonly isPreview = input(false);
}
