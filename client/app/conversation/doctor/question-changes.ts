import type { Question } from '@model/records/question';

/** All that may change of a question while a doctor answers it, as drafts keep it. */
export const askedText = ({ title, description, files = [] }: Question): string =>
  JSON.stringify([title, description, files.map(({ uuid }) => uuid)]);

export interface QuestionChanges {
  title?: string;
  /** The description: what stayed, what is new, and what stayed. */
  text?: [before: string, changed: string, after: string];
  /** By their numbers, from 1. */
  newFiles: number[];
  hasLostFiles: boolean;
}

/** What differs between two texts, in whole words of the later one. */
function changedPart(read: string, now: string): [string, string, string] {
  const shorter = Math.min(read.length, now.length);
  let start = 0;
  while (start < shorter && read[start] === now[start]) start++;
  let rest = 0;
  while (rest < shorter - start && read.at(-1 - rest) === now.at(-1 - rest)) rest++;
  const before = now.slice(0, start).replace(/\S+$/, '');
  const after = now.slice(now.length - rest).replace(/^\S+/, '');
  return [before, now.slice(before.length, now.length - after.length), after];
}

/** What is different by now from what the doctor has read (see `askedText`). */
export function changesSince(read: string, question: Question): QuestionChanges {
  const [title, description = '', files = []] = JSON.parse(read) as [string?, string?, string[]?];
  const { description: text = '', files: current = [] } = question;
  return {
    title: title === question.title ? undefined : question.title,
    text: description === text ? undefined : changedPart(description ?? '', text),
    newFiles: current.flatMap(({ uuid }, at) => (files.includes(uuid) ? [] : at + 1)),
    hasLostFiles: files.some((file) => !current.some(({ uuid }) => uuid === file)),
  };
}
