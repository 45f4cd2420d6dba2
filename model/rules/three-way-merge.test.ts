/*
 * Checks the merging of a user's edits with a value that was stored again in the meantime, for
 * nested records, for lists and for a merge that is put off until it is called. In the cases, a
 * difference between `before` and `edited` is the user's own change, and a difference between
 * `before` and `latest` is someone else's.
 */
import { expect, it } from 'vitest';
import { mergeChanges, mergeWhenSent } from './three-way-merge';

it('saving a form changes only the values that the user has edited', () => {
  const before = { phone: '1', place: 'Iași', call: { price: 10, isOn: true }, tags: ['a', 'b'] };
  const edited = { phone: '2', place: 'Iași', call: { price: 10, isOn: false }, tags: ['a', 'b', 'new'] };
  // The tag 'a' is gone here and the user left it alone, so the merged list lacks it too.
  const latest = { phone: '1', place: 'Cluj', call: { price: 20, isOn: true }, tags: ['b', 'other'] };
  expect(mergeChanges(edited, before, latest)).toEqual({
    phone: '2',
    place: 'Cluj',
    call: { price: 20, isOn: false },
    tags: ['b', 'new', 'other'],
  });
});

it('if two users change the same list entry, the merged entry contains both changes', () => {
  const before = [
    { title: 'Somn', url: '/somn' },
    { title: 'Sare', url: '/sare' },
    { title: 'Apă', url: '/apa' },
  ];
  const edited = [{ title: 'Somnul', url: '/somn' }, before[1]!, { title: 'Nou', url: '/nou' }];
  // Entries have no ids. The first is recognised by its url in `edited` and by its title here, so
  // both changes meet in one entry.
  const latest = [{ title: 'Somn', url: '/somnul' }, { title: 'Sarea', url: '/sare' }, before[2]!];
  expect(mergeChanges(edited, before, latest)).toEqual([
    { title: 'Somnul', url: '/somnul' },
    { title: 'Sarea', url: '/sare' },
    { title: 'Nou', url: '/nou' },
  ]);
});

it('a form that is sent late does not undo the changes that other users have saved meanwhile', () => {
  let stored: { title: string; text: string } | undefined = { title: 'Program', text: 'Luni' };
  const own = mergeWhenSent({ title: 'Program', text: 'Marți' }, () => stored);
  stored = { title: 'Program nou', text: 'Luni' };
  expect(own()).toEqual({ title: 'Program nou', text: 'Marți' });
  expect(own(false)).toEqual(stored);
  stored = undefined;
  expect(own()).toEqual({ title: 'Program', text: 'Marți' });
});
