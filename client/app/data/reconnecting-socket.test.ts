/*
 * Drives a ReconnectingSocket through 100 seeded random courses of 30 events each, with fake
 * timers, a fake WebSocket and a fake HTTP probe. Then the network turns healthy, and the line
 * must be ready within 30 simulated seconds. The seed decides events, pauses, probe results and
 * Math.random, so a failure names the course that led to it and can be replayed.
 */
import { parse, stringify } from '@model/ddp/ejson';
import type { ClientMessage, ServerMessage } from '@model/ddp/messages';
import { chanceOf } from '@model/testing/chance';
import { ReconnectingSocket } from './reconnecting-socket';

class Socket {
  static readonly OPEN = 1;
  static all: Socket[] = [];
  /**
   * Oldest first, as sockets are pushed on creation. One that is closing no longer counts, though
   * its `onclose` is still to come.
   */
  static readonly open = () => Socket.all.filter(({ isOpen }) => isOpen);
  isOpen = true;
  readyState = 0;
  bufferedAmount = 0;
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  onclose?: () => void;

  constructor() {
    Socket.all.push(this);
  }
  open() {
    this.readyState = Socket.OPEN;
    this.onopen?.();
  }
  send(text: string) {
    expect(this.isOpen).toBe(true);
    if ((parse(text) as ClientMessage).msg === 'connect') this.answer({ msg: 'connected', session: 's' });
  }
  answer(message: ServerMessage) {
    this.onmessage?.({ data: stringify(message) });
  }
  /** Calls `onclose` after a delay, as browsers do when the network is gone. */
  close() {
    this.isOpen = false;
    setTimeout(() => this.onclose?.(), 2000);
  }
  break() {
    this.isOpen = false;
    this.onclose?.();
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', Socket);
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('the connection recovers within 30 seconds after any sequence of network failures', async () => {
  for (let seed = 1; seed <= 100; seed++) {
    const chance = chanceOf(seed);
    const oneOf = <T>(things: readonly T[]): T => things[Math.floor(chance() * things.length)]!;
    vi.spyOn(Math, 'random').mockImplementation(chance);
    vi.stubGlobal('fetch', async () => {
      await new Promise((resolve) => setTimeout(resolve, chance() * 8000));
      return new Response(null, { status: oneOf([200, 502]) });
    });
    const wakers: (() => void)[] = [];
    vi.stubGlobal('addEventListener', (_: string, waker: () => void) => wakers.push(waker));
    Socket.all = [];
    const line = new ReconnectingSocket({ connected() {}, recovered() {}, received() {}, lost() {} });
    const events = {
      opened: () => Socket.open().at(-1)?.open(),
      broken: () => Socket.open()[0]?.break(),
      answered: () => Socket.open()[0]?.answer({ msg: 'pong' }),
      // The first waker is the one for 'offline'; the constructor registers the same reaction for
      // 'online'.
      woken: () => wakers[0]!(),
      hurried: () => line.hurry(),
      restarted: () => line.restart(),
      asked: () => line.session() && line.send({ msg: 'ping' }),
    };
    const course: string[] = [];
    line.connect();
    for (let step = 0; step < 30; step++) {
      const event = oneOf(Object.keys(events) as (keyof typeof events)[]);
      // Zero is listed twice, so on average a third of the events are followed by the next one
      // without a pause.
      const pause = oneOf([0, 0, 300, 2000, 7000, 30_000]);
      course.push(`${event}, ${pause}`);
      events[event]();
      await vi.advanceTimersByTimeAsync(pause);
      // Two may be open at once: the silent socket and the second one tried beside it.
      expect(Socket.open().length, `seed ${seed}: ${course.join('; ')}`).toBeLessThan(3);
    }

    vi.stubGlobal('fetch', async () => new Response());
    for (let second = 0; second < 30 && !line.isReady(); second++) {
      events.opened();
      await vi.advanceTimersByTimeAsync(1000);
    }
    expect(line.isReady(), `seed ${seed}: ${course.join('; ')}`).toBe(true);
    // The line of this seed is never shut down, so its timers would otherwise run on into the next
    // seed.
    vi.clearAllTimers();
  }
});
