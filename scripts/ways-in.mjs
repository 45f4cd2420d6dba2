// Tells the page what it can do for a visit before the client is here, way in by way in: which files the client needs,
// what it will ask, and what it draws until it has answers. All of it is read off the built client.
import { execFile } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { promisify } from 'node:util';
import Beasties from 'beasties';

/** Where visits begin: what the address looks like, an example of it, and the modules of the screen that opens there. */
const waysIn = [
  { address: '^/(?:doctors/overview)?$', example: '/', modules: ['directory/doctors'] },
  {
    address: '^/doctors/([^/]+)$',
    example: '/doctors/$1',
    modules: ['directory/doctors', 'doctor-profile/doctor-profile'],
  },
  { address: '^/dr/([^/]+)$', example: '/dr/$1', modules: ['doctor-profile/virtual-practice'] },
  { address: '^/login$', example: '/login', modules: ['accounts/signup-page'] },
  { address: '^/signup', modules: ['accounts/signup-page'] },
  { address: '^/conversations$', modules: ['conversations/conversations-list'] },
  { address: '^/conversations/', modules: ['conversation/conversation'] },
];

/** The widths at which screens are built differently. */
const widths = { '(max-width: 767px)': 390, '(min-width: 992px)': 1280 };

export async function prepareWaysIn(folder, page, outputs) {
  const visits = waysIn.flatMap(({ example }, way) =>
    example
      ? ['ro', 'en'].flatMap((language) =>
          Object.entries(widths).map(([media, width]) => ({ way, language, media, width, example })),
        )
      : [],
  );
  const seen = await inTurns(visits, ({ example, language, width }) =>
    firstVisit(folder, example, language, width),
  );

  const table = waysIn.map(({ address, modules }, way) => {
    const { questions = [] } = seen[visits.findIndex((visit) => visit.way === way)] ?? {};
    const early = questions.map((question, index) => ({ ...question, id: `early ${index}` }));
    return { address, files: filesOf(modules, outputs), questions: JSON.stringify(early) };
  });
  const pictures = visits.map(
    ({ way, language, media }, index) =>
      `<template data-way-in="${way} ${language}" data-media="${media}">${seen[index].picture}</template>`,
  );
  const styles = new Set(seen.flatMap((visit) => visit.styles));
  const filled = page
    .replace('waysIn = []', () => `waysIn = ${JSON.stringify(table)}`)
    .replace('</app>', () => `</app>${pictures.join('')}`)
    .replace('</head>', () => `<style>${[...styles].join('')}</style></head>`);
  // The styles of what the page draws stand in the page; the whole sheet may come later.
  const beasties = new Beasties({
    path: folder,
    publicPath: '/',
    preload: 'media',
    reduceInlineStyles: false,
    logLevel: 'warn',
  });
  return beasties.process(withShortNames(filled));
}

/** The files that hold the modules, and all that they import. */
function filesOf(modules, outputs) {
  const files = new Set(
    modules.map((module) => {
      const source = `client/app/${module}.ts`;
      const holder = Object.keys(outputs).find((file) => source in (outputs[file].inputs ?? {}));
      if (!holder) throw new Error(`No built file holds ${source}`);
      return holder;
    }),
  );
  // The set grows by what its files import.
  for (const file of files) {
    const imports = outputs[file]?.imports ?? [];
    imports.filter(({ kind }) => kind === 'import-statement').forEach(({ path }) => files.add(path));
  }
  // The page names the main file itself.
  return [...files].filter((file) => !file.startsWith('main-')).map((file) => `/${file}`);
}

async function firstVisit(...details) {
  const { stdout } = await promisify(execFile)('node', ['scripts/first-visit.mjs', ...details.map(String)], {
    maxBuffer: 1e8,
  });
  return JSON.parse(stdout);
}

/** As many at once as the machine has processors. */
async function inTurns(items, work) {
  const results = [];
  const waiting = items.entries();
  const worker = async () => {
    for (const [index, item] of waiting) results[index] = await work(item);
  };
  await Promise.all(Array.from({ length: availableParallelism() }, worker));
  return results;
}

/** The names by which styles find their component's elements are long, and there are many. */
function withShortNames(page) {
  const names = new Map();
  return page.replace(/_(ng\w+)-ng-c\d+/g, (name) => {
    if (!names.has(name)) names.set(name, `o${names.size.toString(36)}`);
    return names.get(name);
  });
}
