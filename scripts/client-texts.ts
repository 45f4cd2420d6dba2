/*
 * Finds texts of the client that have no English translation, in Angular templates and in
 * TypeScript code. The checker picks a parser by the file's extension, and both parsers return the
 * same kind of record: a line, a text, and how the text reaches the translation. One function then
 * decides whether a record is a problem. Expressions are reduced to the strings they can produce,
 * so texts in conditions and concatenations are checked too. Since not all visible text is
 * Romanian, a word list derived from the dictionary helps to tell.
 */
import * as ng from '@angular/compiler';
import ts from 'typescript';

interface ClientText {
  line: number;
  text: string;
  /**
   * True if the text is an argument of the i18n pipe or of a call listed in `translatedIn`. It
   * then needs English whatever language it seems to be in.
   */
  isTranslated: boolean;
  /**
   * Marks a string that code merely holds or hands on. It is reported if it looks Romanian and has
   * no English, but not for bypassing i18n.
   */
  isKept?: boolean;
}

/**
 * Values of these attributes are checked in full. Other attributes count only if they contain a
 * Romanian letter, so title="Trimite" is reported and class="trimite" isn't.
 */
const readAttributes = [
  'aria-label',
  'label',
  'placeholder',
  'hint',
  'title',
  'alt',
  'kvTooltip',
  'previewText',
];
/**
 * Covers s and t with a comma below and with a cedilla, as both spellings occur in Romanian text.
 */
const ROMANIAN_LETTERS = /[ăâîșțşţ]/i;

/** A text that needs no English translation, or a folder or file with such texts. */
export interface RomanianForAll {
  /**
   * The start of a path, so it can name a folder, a file or a group of files with a common
   * beginning.
   */
  where: string;
  text?: string;
  why: string;
}

export function conflictingTranslations(dictionaries: readonly Readonly<Record<string, string>>[]): string[] {
  const known = new Map<string, string>();
  return dictionaries.flatMap(Object.entries<string>).flatMap(([text, english]) => {
    // The first translation stays the reference. "Price", "Price", "Cost" therefore gives one
    // message, about "Price" and "Cost".
    const first = known.get(text) ?? english;
    known.set(text, first);
    return first === english ? [] : [`"${text}" is both "${first}" and "${english}" in English`];
  });
}

/**
 * Single letters are left out, because they say little about the language.
 */
const wordsOf = (text: string): string[] => text.toLowerCase().match(/\p{L}{2,}/gu) ?? [];

/**
 * Words that occur in the dictionary's keys but in none of its translations count as Romanian.
 * "Trimite gratuit" with "Send for free" yields "trimite" and "gratuit", while a word used on both
 * sides, such as "video", drops out.
 */
export function romanianDetector(english: ReadonlyMap<string, string>): (text: string) => boolean {
  const englishWords = new Set([...english.values()].flatMap(wordsOf));
  const romanianWords = new Set(
    [...english.keys()].flatMap(wordsOf).filter((word) => !englishWords.has(word)),
  );
  return (text) => ROMANIAN_LETTERS.test(text) || wordsOf(text).some((word) => romanianWords.has(word));
}

export function textChecker(
  english: ReadonlyMap<string, string>,
  exceptions: readonly RomanianForAll[] = [],
) {
  const isRomanian = romanianDetector(english);

  return (file: string, source: string): string[] => {
    // Without a text of its own, an exception compares the text with itself and so matches
    // anything under its path.
    const isException = (text: string) =>
      exceptions.some((known) => file.startsWith(known.where) && (known.text ?? text) === text);
    const problemOf = ({ text, isTranslated, isKept }: ClientText): string | false => {
      // A text without letters, such as "12" or "€", needs no translation. An empty translation
      // counts as missing, but a space is accepted.
      const hasNoEnglish = /\p{L}/u.test(text) && !english.get(text) && 'has no English';
      if (isTranslated) return hasNoEnglish;
      const isForAll = isRomanian(text) && !isException(text);
      return isForAll && (isKept ? hasNoEnglish : 'does not go through i18n');
    };

    const texts = file.endsWith('.html') ? textsInTemplate(source, file) : textsInCode(source, file);
    const problems = texts
      .filter(problemOf)
      .map((found) => `${file}:${found.line} ${problemOf(found)}: "${found.text}"`);
    // The same text can be found twice on one line, for instance in two branches, and is reported
    // once.
    return [...new Set(problems)];
  };
}

/** The possible values of an expression. `undefined` stands for values known only at run time. */
type Outcomes = (string | undefined)[];

/**
 * Combines each start with each end: "a" or "b" followed by "c" gives "ac" and "bc". One unknown
 * part makes the whole unknown, because a fragment isn't a dictionary key.
 */
const joined = (left: Outcomes, right: Outcomes): Outcomes =>
  left.flatMap((start) =>
    right.map((end) => (start === undefined || end === undefined ? undefined : start + end)),
  );

const outcomesOf = (left: Outcomes, operator: string, right: Outcomes): Outcomes => {
  if (operator === '+') return joined(left, right);
  // The left side of `&&` is a condition, and its own value isn't a text to translate.
  if (operator === '&&') return right;
  return operator === '||' || operator === '??' ? [...left, ...right] : [undefined];
};

/**
 * A pipe inside an expression ends up as unknown here. Its argument isn't lost, because the
 * visitor below meets the pipe separately.
 */
function outcomesInTemplate(ast: ng.AST): Outcomes {
  if (ast instanceof ng.ASTWithSource) return outcomesInTemplate(ast.ast);
  if (ast instanceof ng.ParenthesizedExpression) return outcomesInTemplate(ast.expression);
  if (ast instanceof ng.LiteralPrimitive && typeof ast.value === 'string') return [ast.value];
  if (ast instanceof ng.Conditional) return [ast.trueExp, ast.falseExp].flatMap(outcomesInTemplate);
  if (!(ast instanceof ng.Binary)) return [undefined];
  return outcomesOf(outcomesInTemplate(ast.left), ast.operation, outcomesInTemplate(ast.right));
}

function outcomesInCode(node: ts.Expression): Outcomes {
  if (ts.isParenthesizedExpression(node)) return outcomesInCode(node.expression);
  // Includes backtick strings without placeholders; those with placeholders are unknown.
  if (ts.isStringLiteralLike(node)) return [node.text];
  if (ts.isConditionalExpression(node)) return [node.whenTrue, node.whenFalse].flatMap(outcomesInCode);
  if (!ts.isBinaryExpression(node)) return [undefined];
  return outcomesOf(outcomesInCode(node.left), node.operatorToken.getText(), outcomesInCode(node.right));
}

function textsInTemplate(template: string, file: string): ClientText[] {
  const texts: ClientText[] = [];
  const add = (offset: number, outcomes: Outcomes, isTranslated: boolean) => {
    const line = template.slice(0, offset).split('\n').length;
    for (const text of outcomes) if (text) texts.push({ line, text, isTranslated });
  };
  // Trimming removes the indentation around shown text and empties nodes of mere whitespace, which
  // `add` then skips. Arguments of the pipe aren't trimmed, because they must equal the
  // dictionary's key exactly.
  const addShown = ({ sourceSpan }: ng.TmplAstNode, outcomes: Outcomes) =>
    add(
      sourceSpan.start.offset,
      outcomes.map((text) => text?.trim()),
      false,
    );
  const isRead = (attribute: string) => (text?: string) =>
    readAttributes.includes(attribute) || ROMANIAN_LETTERS.test(text ?? '');
  // The fixed parts and the expressions of an interpolation are checked one by one: "Preț: {{
  // price }}" gives "Preț:" and an unknown value.
  const partsOf = (value: ng.AST): Outcomes => {
    const ast = value instanceof ng.ASTWithSource ? value.ast : value;
    if (!(ast instanceof ng.Interpolation)) return outcomesInTemplate(ast);
    return [...ast.strings, ...ast.expressions.flatMap(outcomesInTemplate)];
  };

  class Finder extends ng.CombinedRecursiveAstVisitor {
    override visitPipe(pipe: ng.BindingPipe, context: unknown): void {
      if (pipe.name === 'i18n') add(pipe.sourceSpan.start, outcomesInTemplate(pipe.exp), true);
      super.visitPipe(pipe, context);
    }
    override visitText(text: ng.TmplAstText): void {
      addShown(text, [text.value]);
    }
    override visitBoundText(text: ng.TmplAstBoundText): void {
      addShown(text, partsOf(text.value));
      // Without this call the visitor wouldn't reach the pipes inside the expression.
      super.visitBoundText(text);
    }
    override visitTextAttribute(attribute: ng.TmplAstTextAttribute): void {
      addShown(attribute, [attribute.value].filter(isRead(attribute.name)));
    }
    override visitBoundAttribute(attribute: ng.TmplAstBoundAttribute): void {
      addShown(attribute, partsOf(attribute.value).filter(isRead(attribute.name)));
      super.visitBoundAttribute(attribute);
    }
  }
  const finder = new Finder();
  ng.parseTemplate(template, file).nodes.forEach((node) => finder.visit(node));
  return texts;
}

function translatedIn(node: ts.Node): readonly ts.Expression[] {
  // Matches the end of the called name, so `this.translate.instant` counts. Arguments that aren't
  // literals become unknown and are skipped later.
  if (ts.isCallExpression(node) && /\b(instant|setMetaTags)$/.test(node.expression.getText())) {
    return node.arguments;
  }
  if (ts.isNewExpression(node) && node.expression.getText() === 'PlatformError') {
    // The second argument is the message for the user; the first is a code.
    return node.arguments?.slice(1, 2) ?? [];
  }
  return [];
}

const keepers = /^(userAction|optimisticValue|errorToast)$/;

/** Property values with several words are usually texts for users. */
const isTableText = (node: ts.Node): node is ts.PropertyAssignment & { initializer: ts.StringLiteralLike } =>
  ts.isPropertyAssignment(node) &&
  ts.isStringLiteralLike(node.initializer) &&
  !/^(template|selector|styles|host)$/.test(node.name.getText()) &&
  /\S\s+\S/.test(node.initializer.text);

function textsInCode(source: string, file: string): ClientText[] {
  const texts: ClientText[] = [];
  // The last argument sets the parent links, which `getText()` and `getStart()` need when called
  // without the source file.
  const code = ts.createSourceFile(file, source, ts.ScriptTarget.Latest, true);
  const visit = (node: ts.Node): void => {
    const line = code.getLineAndCharacterOfPosition(node.getStart()).line + 1;
    if (ts.isPropertyAssignment(node) && node.name.getText() === 'template') {
      const template = ts.isStringLiteralLike(node.initializer) ? node.initializer.text : '';
      texts.push(...textsInTemplate(template, file).map((text) => ({ ...text, line: line + text.line - 1 })));
    }
    if (isTableText(node)) {
      texts.push({ line, text: node.initializer.text, isTranslated: false, isKept: true });
    }
    if (ts.isCallExpression(node) && keepers.test(node.expression.getText())) {
      for (const text of node.arguments.flatMap(outcomesInCode)) {
        if (text) texts.push({ line, text, isTranslated: false, isKept: true });
      }
    }
    for (const text of translatedIn(node).flatMap(outcomesInCode)) {
      if (text) texts.push({ line, text, isTranslated: true });
    }
    ts.forEachChild(node, visit);
  };
  visit(code);
  return texts;
}
