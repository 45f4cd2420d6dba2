/*
 * Checks which `CallPermission` the service derives from the answers of a browser or a phone.
 * `stubBrowser` replaces `navigator` for the browser's answers, and a `cordova` global switches
 * the service to the phone's path. `checkPermissions` only looks up the current state, while
 * `requestPermissions` asks for the devices and remembers a success, which later checks then
 * return without asking again.
 */
import { VideoCallPermissionsService } from './video-call-permissions.service';

let permissions: VideoCallPermissionsService;
// Each test needs a new instance, because the service remembers in `hasAgreed` that access was
// granted once.
beforeEach(() => (permissions = new VideoCallPermissionsService()));
/**
 * Lists one microphone by default, since without an `audioinput` a refused or undecided state
 * would turn into `missing`. Devices passed by a test override single functions and keep the
 * others.
 */
const stubBrowser = ({ mediaDevices, ...parts }: { mediaDevices?: object } & Record<string, unknown>) =>
  vi.stubGlobal('navigator', {
    ...{ vendor: '', userAgent: '', ...parts },
    mediaDevices: { enumerateDevices: async () => [{ kind: 'audioinput' }], ...mediaDevices },
  });
afterEach(() => vi.unstubAllGlobals());

// A refusal outweighs an open question: for "prompt" and "denied" the service looks for "denied"
// first. It returns "granted" only if neither state occurs.
it.each([
  [
    'granted if the user has allowed the camera and the microphone',
    { camera: 'granted', microphone: 'granted' },
    'granted',
  ],
  [
    "undecided if the user has allowed the microphone, but hasn't decided about the camera",
    { camera: 'prompt', microphone: 'granted' },
    'prompt',
  ],
  [
    'denied even if the user has blocked only the microphone',
    { camera: 'prompt', microphone: 'denied' },
    'denied',
  ],
  ["undecided if the browser can't report camera access", { microphone: 'granted' }, 'prompt'],
])(
  'the app treats the permission for video calls as %s',
  async (_name, states: Record<string, string>, expected) => {
    vi.spyOn(console, 'error').mockReturnValue();
    const query = async ({ name }: { name: string }) => {
      // Rejects like a browser that doesn't know the permission name. The service catches the
      // error, logs it and answers "prompt".
      if (!states[name]) throw new TypeError(name);
      return { state: states[name] };
    };
    stubBrowser({ permissions: { query } });
    expect(await permissions.checkPermissions()).toBe(expected);
  },
);

it("asking the user for camera access doesn't leave the camera on", async () => {
  const tracks = [{ stop: vi.fn() }, { stop: vi.fn() }];
  stubBrowser({ mediaDevices: { getUserMedia: async () => ({ getTracks: () => tracks }) } });
  expect(await permissions.requestPermissions()).toBe('granted');
  tracks.forEach(({ stop }) => expect(stop).toHaveBeenCalled());
});

// Only a missing device leads to a second try with the microphone alone. In the second row that
// try fails as well, and because it no longer asks for video, its result is final.
it.each([
  ['succeeds without a camera, because the microphone is enough', { video: 'NotFoundError' }, 'granted'],
  ['reports a missing microphone', { video: 'NotFoundError', audio: 'NotFoundError' }, 'missing'],
  ['reports a camera that another program uses', { video: 'NotReadableError' }, 'busy'],
  ['reports that the user has blocked the camera', { video: 'NotAllowedError' }, 'denied'],
])(
  'a request for camera and microphone access %s',
  async (_name, failures: Record<string, string>, expected) => {
    const getUserMedia = async (asked: Record<string, boolean>) => {
      // Fails with the error of the first listed device that was asked for, so a camera failure
      // disappears once the service asks for audio only.
      const name = Object.keys(failures).find((device) => asked[device]);
      if (name) throw Object.assign(new Error(), { name: failures[name] });
      return { getTracks: () => [] };
    };
    // Matters only for "NotAllowedError", which has no entry in `failures`, so the service looks
    // up the permission state instead.
    const query = async () => ({ state: 'denied' });
    stubBrowser({ mediaDevices: { getUserMedia }, permissions: { query } });
    expect(await permissions.requestPermissions()).toBe(expected);
  },
);

it('a user without a microphone learns that the camera is blocked', async () => {
  const mediaDevices = {
    enumerateDevices: async () => [{ kind: 'videoinput' }],
    getUserMedia: async () => Promise.reject(Object.assign(new Error(), { name: 'NotAllowedError' })),
  };
  stubBrowser({ mediaDevices, permissions: { query: async () => ({ state: 'denied' }) } });
  // With audio wanted, the refusal leads to `checkPermissions`, which finds no `audioinput` and
  // reports "missing". Without audio, the service returns "denied" before that check.
  expect(await permissions.requestPermissions()).toBe('missing');
  expect(await permissions.requestPermissions({ audio: false })).toBe('denied');
});

it("a user who joined a video call without the camera isn't asked for camera access again", async () => {
  const getUserMedia = async () => ({ getTracks: () => [] });
  // The browser keeps answering "denied" for the whole test, so the "granted" at the end can only
  // come from the remembered agreement.
  stubBrowser({ mediaDevices: { getUserMedia }, permissions: { query: async () => ({ state: 'denied' }) } });
  expect(await permissions.checkPermissions()).toBe('denied');
  await permissions.requestPermissions({ video: false });
  expect(await permissions.checkPermissions()).toBe('granted');
});

it("joining with the microphone isn't undone if the user refuses the camera afterwards", async () => {
  let refuse = () => undefined as void;
  const refusal = new Promise<never>((_resolve, reject) => {
    refuse = () => reject(Object.assign(new Error(), { name: 'NotAllowedError' }));
  });
  // The request with the camera stays open until `refuse` is called, while the one for the
  // microphone succeeds at once.
  const getUserMedia = async ({ video }: { video: boolean }) => (video ? refusal : { getTracks: () => [] });
  stubBrowser({ mediaDevices: { getUserMedia }, permissions: { query: async () => ({ state: 'denied' }) } });
  const withCamera = permissions.requestPermissions();
  await permissions.requestPermissions({ video: false });
  // The refusal arrives after `hasAgreed` was set. It must neither reset that flag nor become the
  // result of the first request.
  refuse();
  expect(await withCamera).toBe('granted');
  expect(await permissions.checkPermissions()).toBe('granted');
});

it.each([
  [
    'in Safari, users are asked for camera access when a video call starts, not before',
    'Apple Computer, Inc.',
    'Version/17.4 Safari/605.1.15',
    'granted',
  ],
  [
    'in Chrome on an iPhone, users are asked for camera access before a video call starts',
    'Apple Computer, Inc.',
    'CriOS/126.0 Safari/604.1',
    'prompt',
  ],
])('%s', async (_name, vendor, userAgent, expected) => {
  vi.spyOn(console, 'error').mockReturnValue();
  // No `permissions` object is given, so a query throws and ends as "prompt". Safari never gets
  // that far, because the service returns "granted" first.
  stubBrowser({ vendor, userAgent });
  expect(await permissions.checkPermissions()).toBe(expected);
});

it('the phone app checks its permissions once the device is ready', async () => {
  const phone = {
    checkPermission: (_: string, answer: (held: object) => void) => answer({ hasPermission: true }),
  };
  const bridge = { plugins: undefined as object | undefined };
  vi.stubGlobal('cordova', bridge);
  const answer = permissions.checkPermissions();
  // The plug-ins appear only after the check has begun, so the service must wait for the device
  // before it reads them.
  bridge.plugins = { permissions: phone };
  document.dispatchEvent(new Event('deviceready'));
  expect(await answer).toBe('granted');
});

it("camera and microphone access counts as undecided if the phone doesn't respond within 3 seconds", async () => {
  // The fake timers must be in place before the call, because the 3-second limit starts with it.
  vi.useFakeTimers();
  vi.stubGlobal('cordova', {});
  const answer = permissions.checkPermissions();
  await vi.advanceTimersByTimeAsync(3000);
  vi.useRealTimers();
  expect(await answer).toBe('prompt');
});

type Ask = (needed: string[], answer: (held: object) => void, fail: () => void) => void;
// The plug-in is asked first. If it fails or stays silent for 3 seconds, the web view is tried,
// but a clear refusal from the plug-in is returned as "prompt" without that try.
it.each<[string, Ask | undefined, allows: boolean, string]>([
  [
    'the web view asks the user for camera access if the permission plug-in is missing',
    undefined,
    true,
    'granted',
  ],
  [
    'the web view asks the user for camera access if the permission plug-in fails',
    (_needed, _answer, fail) => fail(),
    true,
    'granted',
  ],
  [
    'the web view asks the user for camera access if the permission plug-in never responds',
    () => undefined,
    true,
    'granted',
  ],
  [
    'a user who refuses camera access can be asked again',
    (_needed, answer) => answer({ hasPermission: false }),
    true,
    'prompt',
  ],
  [
    'camera access is granted even if the user takes 10 seconds to agree',
    (_needed, answer) => setTimeout(answer, 10_000, { hasPermission: true }),
    false,
    'granted',
  ],
])('in the phone app, %s', async (_name, requestPermissions, webViewAllows, expected) => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.stubGlobal('cordova', { plugins: { permissions: requestPermissions && { requestPermissions } } });
  const getUserMedia = async () => {
    // Used by the last row: after 3 seconds the web view refuses, so the service goes back to
    // waiting for the plug-in, which agrees at 10 seconds.
    if (!webViewAllows) throw Object.assign(new Error(), { name: 'NotAllowedError' });
    return { getTracks: () => [] };
  };
  stubBrowser({ mediaDevices: { getUserMedia } });
  const answer = permissions.requestPermissions();
  document.dispatchEvent(new Event('deviceready'));
  // Long enough for both the 3-second limit and the answer after 10 seconds.
  await vi.advanceTimersByTimeAsync(20_000);
  vi.useRealTimers();
  expect(await answer).toBe(expected);
});
