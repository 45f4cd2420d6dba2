/*
 * Checks that patients and doctors get error 403 for whatever only the control panel uses. The
 * names aren't listed by hand: they are found by searching the client's source text, so new calls
 * in the panel are covered without changing this test.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { MethodName, PublicationName } from '../../model/contract/contract';
import { flagPublications } from '../../model/tables/feature-flags';
import { freePort, signedIn } from '../ddp/test-client';
import { createPlatform } from '../platform';
import { methods, publications } from './methods';

const APP = 'client/app';
/**
 * Finds the quoted name in a call or after `publication:` or `count:`. In a call such as
 * `notify(isNew ? 'a' : 'b')` both names are captured, the second by its own group.
 */
const asks =
  /(?:call|callFromRecords|callWithLatestRecords|notify|methodResources?|subscribeTo)\(\s*(?:[^'\n]+\?)?\s*'([^']+)'(?: : '([^']+)')?|(?:publication|count): '([^']+)'/g;

const sourceOf = (isWanted: (file: string) => boolean) =>
  readdirSync(APP, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts') && isWanted(file))
    .map((file) => readFileSync(join(APP, file), 'utf8'))
    .join('\n');
const panel = sourceOf((file) => file.startsWith('control-panel'));
const others = sourceOf((file) => !file.startsWith('control-panel'));
const askedByOthers = new Set([...others.matchAll(asks)].flatMap(([, ...names]) => names));

/**
 * In the panel any quoted mention of a name counts, but one request from elsewhere in the client
 * takes the name off the list.
 */
const ofPanel = <Name extends string>(contract: Record<Name, unknown>) =>
  (Object.keys(contract) as Name[]).filter((name) => panel.includes(`'${name}'`) && !askedByOthers.has(name));

test("patients and doctors can't load data or run actions of the administrators' control panel", async () => {
  const calls: MethodName[] = ofPanel(methods);
  const lists: PublicationName[] = ofPanel(publications).filter((name) => !(name in flagPublications));
  // If the search found nothing, the loops below would pass without testing anything. These two
  // known names guard against that.
  expect(calls).toContain('refundQuestion');
  expect(lists).toContain('users');

  const platform = createPlatform({ port: await freePort(), clientFolder: 'dist/client' });
  await platform.start();
  const person = { firstName: 'Ioana', lastName: 'Pop' };
  for (const account of [
    { roles: ['patient' as const], patientProfile: person },
    { roles: ['doctor' as const], doctorProfile: { ...person, verified: true } },
  ]) {
    const { _id, client } = await signedIn(platform, account);
    // The first parameter of a handler is the call's context, so it isn't counted. A handler with
    // three parameters gets the user's own id twice.
    const argsOf = (handle: { length: number }) => Array(Math.max(handle.length - 1, 0)).fill(_id) as never;
    const refusal = { error: 403 };
    for (const name of calls)
      await expect(client.call(name, ...argsOf(methods[name])), name).rejects.toMatchObject(refusal);
    for (const name of lists)
      await expect(client.subscribe(name, ...argsOf(publications[name])), name).rejects.toMatchObject(
        refusal,
      );
  }
  await platform.stop();
});
