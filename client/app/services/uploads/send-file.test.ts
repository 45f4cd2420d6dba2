/*
 * Runs `sendFile` against a fake `XMLHttpRequest` that records its instances in `Request.all`, so
 * a test can report progress, answer or abort by hand. Fake timers move the stall timer that all
 * uploads share.
 */
import { sendFile } from './send-file';

class Request {
  static all: Request[] = [];
  readonly upload: { onprogress?: (event: { loaded: number; total: number }) => void } = {};
  readonly status = 200;
  isAborted = false;
  onload?: () => void;
  onabort?: () => void;
  onloadend?: () => void;

  constructor() {
    Request.all.push(this);
  }
  open() {}
  send() {}
  getResponseHeader = () => 'tag';
  /**
   * Fires `onabort` before `onloadend`, as browsers do. `onabort` rejects the attempt, unless a
   * restart has already resolved it with the next one.
   */
  abort() {
    this.isAborted = true;
    this.onabort?.();
    this.onloadend?.();
  }
  answer() {
    this.onload?.();
    this.onloadend?.();
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('XMLHttpRequest', Request);
  Request.all = [];
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('a stalled upload restarts, unless another upload makes progress', async () => {
  const sent = [1, 2].map(() => sendFile('/there', new Blob(['x']), undefined));
  const [moving, waiting] = Request.all;
  // Ten steps of 50 seconds make 500, but each progress event restarts the shared timer, so the
  // silent upload isn't restarted either.
  for (let loaded = 1; loaded <= 10; loaded++) {
    vi.advanceTimersByTime(50_000);
    moving!.upload.onprogress!({ loaded, total: 10 });
  }
  expect(Request.all).toHaveLength(2);

  moving!.answer();
  vi.advanceTimersByTime(70_000);
  expect(waiting!.isAborted).toBe(true);
  expect(Request.all).toHaveLength(3);
  Request.all[2]!.answer();
  expect(await Promise.all(sent)).toEqual(['tag', 'tag']);

  const lost = expect(sendFile('/there', new Blob(['x']), undefined)).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(600_000);
  await lost;
  // The first three requests belong to the uploads above. The next four are this file's attempts,
  // and the last rejects because no restart follows it.
  expect(Request.all.slice(3).map(({ isAborted }) => isAborted)).toEqual([true, true, true, true]);
});

test('an upload that is cancelled before its start sends no request', async () => {
  await expect(
    sendFile('/there', new Blob(['x']), undefined, { signal: AbortSignal.abort() }),
  ).rejects.toThrow();
  expect(Request.all).toHaveLength(0);
});

test('an upload fails if the server returns no URL for it', async () => {
  await expect(sendFile('', new Blob(['x']), undefined)).rejects.toThrow();
  expect(Request.all).toEqual([]);
});
