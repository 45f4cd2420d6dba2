import { isEqual } from '@model/ddp/ejson';
import type { Fields, RecordMessage } from '@model/ddp/messages';
import { withoutNulls } from '@model/rules/without-nulls';
import type { Collection, Identified } from './collection';

type Records = Map<string, Map<string, Identified>>;

const WRITE_DELAY_MS = 20;

/**
 * Writes the server's records into the collections. After a reconnect, screens keep the old records until the
 * server has sent the new ones.
 */
export class RecordStore {
  private gathered: Records | undefined;
  private received: RecordMessage[] = [];

  constructor(private readonly collections: readonly Collection<Identified>[]) {}

  /** Writes records together after a short delay, because a long list arrives as hundreds of messages. */
  receive(message: RecordMessage): void {
    if (this.received.push(message) === 1) setTimeout(() => this.writeReceived(), WRITE_DELAY_MS);
  }

  /** Writes all received records now. Call this before handling a message that may depend on them. */
  writeReceived(): void {
    this.received.splice(0).forEach((message) => this.apply(message));
  }

  private apply(message: RecordMessage): void {
    const { collection: name, id } = message;
    const old = this.gathered ? this.gathered.get(name)?.get(id) : this.collection(name)?.get(id);
    this.write(name, id, message.msg === 'removed' ? undefined : next(old, message));
  }

  clear(): void {
    this.received = [];
    this.gathered = undefined;
    for (const collection of this.collections) {
      for (const id of [...collection.ids()]) collection.write(id, undefined);
    }
  }

  /** After a reconnect, collects new records without showing them until `finishGathering()`. */
  startGathering(): void {
    this.writeReceived();
    this.gathered = new Map();
  }

  /** Shows the collected records. Other records are removed only if `isComplete`. */
  finishGathering(isComplete: boolean): void {
    const gathered = this.gathered;
    this.gathered = undefined;
    if (!gathered) return;
    for (const collection of this.collections) {
      const records = gathered.get(collection.name);
      for (const id of [...collection.ids()]) {
        if (isComplete && !records?.has(id)) collection.write(id, undefined);
      }
      records?.forEach((record, id) => {
        if (!isEqual(record, collection.get(id))) collection.write(id, record);
      });
    }
  }

  private write(name: string, id: string, record: Identified | undefined): void {
    if (!this.gathered) {
      this.collection(name)?.write(id, record);
      return;
    }
    const records = this.gathered.get(name) ?? new Map<string, Identified>();
    if (record) records.set(id, record);
    else records.delete(id);
    this.gathered.set(name, records);
  }

  private collection(name: string): Collection<Identified> | undefined {
    return this.collections.find((collection) => collection.name === name);
  }
}

function next(old: Identified | undefined, message: Exclude<RecordMessage, { msg: 'removed' }>): Identified {
  const { id, fields = {} } = message;
  if (message.msg === 'added') return { ...withoutNulls(fields), _id: id };
  const record: Fields & Identified = { ...old, ...withoutNulls(fields), _id: id };
  const cleared = Object.keys(fields).filter((field) => fields[field] === null);
  [...cleared, ...(message.cleared ?? [])].forEach((field) => delete record[field]);
  return record;
}
