/*
 * Warns a doctor that the patient has edited the question since it was read, and marks what is
 * new. `questionChanges` compares title, text and files, and leaves the text to `changedPart`,
 * which finds a single changed stretch. The component compares a fixed earlier content with the
 * store's live question, then scrolls a long text to the mark.
 */
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  viewChild,
} from '@angular/core';
import { isEqual } from '@model/ddp/ejson';
import type { Question, QuestionFile } from '@model/records/question';
import { ConversationStore } from '../conversation-store';
import type { QuestionContent } from './answer-draft';
import { OwnAnswer } from './own-answer';

interface Changes {
  title?: string;
  /** The question's text, split before and after the changed words. */
  text?: [before: string, changed: string, after: string];
  /** The positions of the new files, counted from 1. */
  newFiles: number[];
}

/**
 * Strips the common start and end, then widens the rest to whole words. From "o lună, seara." to
 * "o săptămână, seara." the common end is "nă, seara.", so "nă," is cut off it and "săptămână," is
 * marked whole. Two distant edits give one mark that covers everything between them.
 */
function changedPart(read: string, now: string): [string, string, string] {
  const shorter = Math.min(read.length, now.length);
  let start = 0;
  while (start < shorter && read[start] === now[start]) start++;
  let rest = 0;
  // The limit keeps the end from reusing characters of the start. From "a a" to "a a a" the start
  // takes 3 characters, so the end gets 0. Without it, both would claim the same "a".
  while (rest < shorter - start && read.at(-1 - rest) === now.at(-1 - rest)) rest++;
  const before = now.slice(0, start).replace(/\S+$/, '');
  const after = now.slice(now.length - rest).replace(/^\S+/, '');
  return [before, now.slice(before.length, now.length - after.length), after];
}

/**
 * Files are matched by `uuid` and only the current ones are examined, so a removed file isn't
 * reported. A missing description counts as an empty one.
 */
export function questionChanges(read: QuestionContent, now: Question): Changes | undefined {
  const [before = '', after = ''] = [read.description, now.description];
  const isNew = ({ uuid }: QuestionFile) => !read.files?.some((file) => file.uuid === uuid);
  const changes: Changes = {
    title: read.title === now.title ? undefined : now.title,
    text: before === after ? undefined : changedPart(before, after),
    newFiles: (now.files ?? []).flatMap((file, at) => (isNew(file) ? at + 1 : [])),
  };
  // `newFiles` is an array even without new files, so its length has to be tested.
  return changes.title || changes.text || changes.newFiles.length ? changes : undefined;
}

@Component({
  selector: 'question-changes',
  template: `
    @if (changes(); as changes) {
      <div class="ui warning message" tabindex="-1">
        <h3 class="header">Întrebarea s-a schimbat de când ai citit-o</h3>
        @if (changes.title; as title) {
          <p>
            Titlu: <mark>{{ title }}</mark>
          </p>
        }
        @if (changes.text; as parts) {
          <p class="text" tabindex="0">
            {{ parts[0] }}<mark #changed>{{ parts[1] }}</mark
            >{{ parts[2] }}
          </p>
        }
        @if (changes.newFiles.length) {
          <p>
            {{ changes.newFiles.length === 1 ? 'Fișier nou' : 'Fișiere noi' }}:
            {{ changes.newFiles.join(', ') }}
          </p>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .text {
      max-height: 5lh;
      overflow-y: auto;
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
  host: { role: 'alert' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionChanges {
  private readonly read = inject(OwnAnswer).questionAtFirst;
  private readonly question = inject(ConversationStore).question;
  /**
   * Each comparison builds a new object. Comparing by content keeps the old one when an update of
   * the question changes nothing shown here, so the scroll position isn't reset.
   */
  protected readonly changes = computed(() => questionChanges(this.read, this.question()), {
    equal: isEqual,
  });
  private readonly changed = viewChild<ElementRef<HTMLElement>>('changed');

  constructor() {
    // Long texts scroll, so start at the changed words.
    afterRenderEffect(() => {
      // Read for tracking: the `mark` element can stay the same while its text changes, and the
      // effect must run again then.
      this.changes();
      const mark = this.changed()?.nativeElement;
      // Subtracting the paragraph's own offset gives the position within it: a mark at 340 in a
      // paragraph at 300 scrolls to 40.
      if (mark) mark.parentElement!.scrollTop = mark.offsetTop - mark.parentElement!.offsetTop;
    });
  }
}
