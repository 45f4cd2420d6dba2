/**
 * Builds a test page that asks one question and shows each choice as a submit button. The form has
 * no action, so it posts to the page's own address, query included.
 */
export const HTML = 'text/html; charset=utf-8';

/**
 * Turns "<" into "&#60;", for example. Single quotes stay as they are, so attributes must be
 * written with double quotes.
 */
const escaped = (text: string): string => text.replace(/[<&"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

interface Choice {
  value: string;
  label: string;
  note?: string;
}

/**
 * The names of fields are inserted unescaped, so callers must pass constants for `name` and for
 * the keys of `hidden`.
 */
export const standInPage = (
  title: string,
  question: string,
  name: string,
  choices: Choice[],
  hidden: Record<string, string> = {},
): string => `<!doctype html>
<html lang="ro">
  <meta name="viewport" content="width=device-width" />
  <title>${escaped(title)}</title>
  <style>
    body { max-width: 24rem; margin: 2rem auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif; }
    button { display: block; width: 100%; margin: 0.75rem 0; padding: 0.75rem; font: inherit; text-align: start; }
    small { display: block; }
  </style>
  <h1>${escaped(title)}</h1>
  <p>Pagină de test. ${escaped(question)}</p>
  <form method="post">
    ${Object.entries(hidden)
      .map(([name, value]) => `<input type="hidden" name="${name}" value="${escaped(value)}" />`)
      .join('\n    ')}
    ${choices
      .map(
        ({ value, label, note }) =>
          `<button name="${name}" value="${escaped(value)}">${escaped(label)}${note === undefined ? '' : `<small>${escaped(note)}</small>`}</button>`,
      )
      .join('\n    ')}
  </form>
</html>`;
