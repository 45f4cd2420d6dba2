/** Relation of a user to a record. Administrators need none, because they can read all fields. */
export type Party = 'owner' | 'doctor' | 'others';
type Parties = readonly Party[];

/**
 * An empty list matches no party, which leaves the field to administrators.
 */
export const staff = [] as const;
export const owner: Parties = ['owner'];
export const doctor: Parties = ['doctor'];
export const parties: Parties = ['owner', 'doctor'];
export const everybody: Parties = ['owner', 'doctor', 'others'];

/**
 * `readBy(owner, ['a', 'b'])` gives `{ a: owner, b: owner }`. The names stay literal types, so a
 * field left out of the lists fails to compile.
 */
export const readBy = <const Who, const Names extends readonly string[]>(who: Who, names: Names) =>
  Object.fromEntries(names.map((name) => [name, who])) as Record<Names[number], Who>;

type Readers<Holder> = Parties | ((holder: Holder) => Parties);
type Whole = string | number | boolean | Date;

/**
 * An object can't be opened as a whole: it needs `staff` or a tree, so fields added inside have to
 * be decided too. An array takes the tree of its items.
 */
type ValueReaders<Value, Holder> = unknown extends Value
  ? Readers<Holder>
  : Value extends Whole
    ? Readers<Holder>
    : | typeof staff
      | (Value extends readonly (infer Item)[] ? ValueReaders<Item, Holder> : FieldPermissions<Value>);

export type FieldPermissions<T> = string extends keyof T
  ? { each: ValueReaders<NonNullable<T[string & keyof T]>, T> }
  : { [Name in keyof T]-?: ValueReaders<NonNullable<T[Name]>, T> };

type Tree = Readers<object> | { [name: string]: Tree };

/**
 * A function counts as a yes, because the object that it needs isn't at hand; `partOf` asks it
 * later.
 */
const isFor = (party: Party, readers: Tree): boolean =>
  Array.isArray(readers)
    ? readers.includes(party)
    : typeof readers === 'function' || Object.values(readers).some((field) => isFor(party, field));

/**
 * With a list, the caller has already checked the party, so the value is returned whole.
 */
function partOf(value: unknown, party: Party, readers: Tree): unknown {
  if (Array.isArray(readers) || typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map((item) => partOf(item, party, readers));
  const fields: [string, Tree][] =
    'each' in readers ? Object.keys(value).map((key) => [key, readers.each]) : Object.entries(readers);
  // Functions are resolved before the filter. Names that a tree doesn't list are dropped here.
  const seen = fields
    .map(([name, field]) => [name, typeof field === 'function' ? field(value) : field] as const)
    .filter(([, field]) => isFor(party, field))
    .map(([name, field]) => [name, partOf((value as Record<string, unknown>)[name], party, field)]);
  return Object.fromEntries(seen);
}

/**
 * A changed record is a new object, so it starts afresh. The tree isn't part of the key: read a
 * record with one tree only.
 */
const kept = new WeakMap<object, Map<Party, object>>();

/** Returns a copy of the record with only the fields that this party may read. */
export function partFor<T extends object>(
  party: Party,
  record: T,
  readers: FieldPermissions<T>,
): T | undefined {
  if (!isFor(party, readers as Tree)) return undefined;
  const parts = kept.get(record) ?? new Map<Party, object>();
  kept.set(record, parts);
  // Readers of the same party share this object, so they mustn't change it.
  if (!parts.has(party)) parts.set(party, partOf(record, party, readers as Tree) as object);
  return parts.get(party) as T;
}
