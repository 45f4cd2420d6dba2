/** A PostCSS plugin that removes unused rules and icons of the CSS kit. */
const { mkdirSync, readdirSync, readFileSync, writeFileSync } = require('node:fs');
const { basename, dirname, join, relative } = require('node:path');
const selectorParser = require('postcss-selector-parser');
const subsetFont = require('subset-font');

/** Icons are also named in the tables of `model/`. */
const SOURCES = ['client', 'model'].map((folder) => join(__dirname, '..', folder));
const KIT = /fomantic-ui-css/;
const FONTS = join(__dirname, '../node_modules/.cache/kelvora/fonts');

/**
 * Reads the sources as plain text. `elements` holds the tags with the classes they name, and
 * `parts` holds the word lists of quoted texts, which may complete classes that are set at
 * runtime.
 */
function readElements() {
  const sources = SOURCES.flatMap((folder) =>
    readdirSync(folder, { recursive: true })
      .filter((file) => /\.(html|ts)$/.test(file) && !/\.test\.ts$/.test(file))
      .map((file) => readFileSync(join(folder, file), 'utf8')),
  );
  // The third pattern takes the fixed pieces of template literals: `ui ${color} button` gives "ui"
  // and "button".
  const quoted = sources.flatMap((source) => [
    ...source.matchAll(/"([^"\n]*)"/g),
    ...source.matchAll(/'([^'\n]*)'/g),
    ...source.matchAll(/[`}]([^`${}\n]*)(?=[`$])/g),
  ]);
  const parts = new Set(quoted.map(([, text]) => text.trim()).filter((text) => /^[a-z][\w -]*$/.test(text)));
  const elements = new Map();
  for (const [tag, name] of sources
    .join('\n')
    .matchAll(/<([a-z][\w-]*)(?:\s(?:"[^"]*"|'[^']*'|[^"'>])*)?>/g)) {
    // Classes come from three notations: the plain attribute, the quoted texts within a `[class]`
    // binding, and single `[class.name]` bindings, which count as if they were always set.
    const fixed = [...tag.matchAll(/\sclass="([^"]*)"/g)].map(([, classes]) => classes).join(' ');
    const bound = [...tag.matchAll(/\[class\.([\w-]+)\]/g)].map(([, name]) => name);
    const joined = [...tag.matchAll(/\[class\]="([^"]*)"/g)].flatMap(
      ([, joint]) => joint.match(/(?<=')[\w -]+(?=')/g) ?? [],
    );
    const all = [fixed.replace(/\{\{.*?\}\}/gs, ' '), ...joined, ...bound].join(' ');
    const classes = new Set(all.split(/\s+/));
    // An open element can have more classes than its tag shows.
    const open = /\{\{/.test(fixed) || /\[(class|ngClass)\]=/.test(tag);
    // The key contains the sorted classes, so equal elements are stored once, whatever order their
    // classes are written in.
    elements.set([name, ...[...classes].sort(), open].join(' '), { tag: name, classes, open });
  }
  // Host classes are declared in the component's code. These elements have no `tag`, so `canMatch`
  // accepts them for any tag.
  for (const [host, fixed] of sources.join('\n').matchAll(/\bhost: \{[^}]*?\bclass: '([^']*)'[^}]*/g)) {
    const bound = [...host.matchAll(/'\[class\.([\w-]+)\]'/g)].map(([, name]) => name);
    elements.set(host, { classes: new Set([...fixed.split(' '), ...bound]), open: false });
  }
  return { parts: [...parts].map((part) => part.split(' ')), elements: [...elements.values()] };
}

async function shrinkFonts(root, file) {
  // The icons to keep are read from the `content` values still in the sheet, so unused rules must
  // be gone by now. A value of "\f00c" gives the code point 0xf00c.
  const glyphs = [...root.toString().matchAll(/content: "\\([0-9a-f]+)"/g)].map(([, code]) =>
    parseInt(code, 16),
  );
  const sources = [];
  root.walkDecls('src', (source) => sources.push(source));
  for (const source of sources) {
    const [, address] = /url\("([^"]+\.woff2)"\)/.exec(source.value) ?? [];
    if (!address) continue;
    const font = readFileSync(join(dirname(file), address));
    const shrunk = await subsetFont(font, String.fromCodePoint(...glyphs), { targetFormat: 'woff2' });
    mkdirSync(FONTS, { recursive: true });
    writeFileSync(join(FONTS, basename(address)), shrunk);
    // The new value replaces the whole `src`, including other formats listed there. The address is
    // relative to the style sheet's folder.
    source.value = `url("${relative(dirname(file), join(FONTS, basename(address)))}") format("woff2")`;
  }
}

const unusedStyles = () => {
  let client;

  // All missing classes must stand in one quoted text. For an open element with "ui", the text
  // "red button" completes `.ui.red.button`, but separate texts "red" and "button" don't.
  const canComplete = (missing, open) =>
    !missing.length || (open && client.parts.some((part) => missing.every((name) => part.includes(name))));

  const canMatch = ({ tag, classes }) =>
    client.elements.some(
      ({ tag: ownTag, classes: own, open }) =>
        (!tag || !ownTag || tag === ownTag) &&
        canComplete(
          classes.filter((name) => !own.has(name)),
          open,
        ) &&
        // Many elements have the class "ui", so another class must match too.
        (classes.length < 2 || classes.some((name) => name !== 'ui' && own.has(name))),
    );

  // Splits a selector at its combinators: `.ui.menu > a.item` becomes the classes ui and menu,
  // then the tag a with the class item. Each compound is looked up by itself, so a rule stays even
  // if no such elements are nested that way. Pseudo-classes and ids have no influence.
  const isUsed = (selector) => {
    const compounds = [{ classes: [] }];
    selector.each((node) => {
      if (node.type === 'combinator') compounds.push({ classes: [] });
      else if (node.type === 'tag') compounds.at(-1).tag = node.value;
      else if (node.type === 'class') compounds.at(-1).classes.push(node.value);
      // The CSS kit writes [class*="left aligned"] for two consecutive classes.
      else if (node.type === 'attribute' && node.attribute === 'class')
        compounds.at(-1).classes.push(...(node.value?.split(' ') ?? []));
    });
    // A compound without classes, such as a bare `a`, counts as used.
    return compounds.every((compound) => !compound.classes.length || canMatch(compound));
  };

  return {
    postcssPlugin: 'unused-styles',
    async Once(root) {
      const file = root.source?.input.file ?? '';
      if (!KIT.test(file)) return;
      // Remove `!important`, which in a CSS layer overrides the client's own rules.
      root.walkDecls((declaration) => {
        declaration.important = false;
      });
      // During development, an unused class may be needed at any time.
      if (process.env.KEEP_ALL_STYLES) return;
      // The sources are read once per plugin instance, so later changes to them have no effect on
      // it.
      client ??= readElements();
      root.walkRules((rule) => {
        // Steps such as `from` or `50%` are rules too, but they don't select elements.
        if (rule.parent.type === 'atrule' && /keyframes$/.test(rule.parent.name)) return;
        const selectors = selectorParser().astSync(rule.selector);
        const used = selectors
          .filter((selector) => isUsed(selector) && !/:-ms-/.test(selector))
          .map((selector) => String(selector).trim());
        // A list of selectors shrinks to its used ones, and the rule goes only if none is left.
        if (used.length) rule.selectors = used;
        else rule.remove();
      });
      root.walkAtRules((rule) => {
        if (rule.nodes && !rule.nodes.some((node) => node.type !== 'comment')) rule.remove();
      });
      await shrinkFonts(root, file);
    },
  };
};
unusedStyles.postcss = true;
module.exports = unusedStyles;
