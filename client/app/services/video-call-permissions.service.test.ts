import { VideoCallPermissionsService } from './video-call-permissions.service';

let permissions: VideoCallPermissionsService;
beforeEach(() => (permissions = new VideoCallPermissionsService()));
const stubBrowser = ({ mediaDevices, ...parts }: { mediaDevices?: object } & Record<string, unknown>) =>
  vi.stubGlobal('navigator', {
    ...{ vendor: '', userAgent: '', ...parts },
    mediaDevices: { enumerateDevices: async () => [{ kind: 'audioinput' }], ...mediaDevices },
  });
afterEach(() => vi.unstubAllGlobals());

it.each([
  [{ camera: 'granted', microphone: 'granted' }, 'granted'],
  [{ camera: 'prompt', microphone: 'granted' }, 'prompt'],
  [{ camera: 'prompt', microphone: 'denied' }, 'denied'],
  [{ microphone: 'granted' }, 'prompt'],
])(
  'the browser permissions %o give the permission state "%s" for video calls',
  async (states: Record<string, string>, expected) => {
    vi.spyOn(console, 'error').mockReturnValue();
    const query = async ({ name }: { name: string }) => {
      if (!states[name]) throw new TypeError(name);
      return { state: states[name] };
    };
    stubBrowser({ permissions: { query } });
    expect(await permissions.checkPermissions()).toBe(expected);
  },
);

it('the camera is turned off after the permission request', async () => {
  const tracks = [{ stop: vi.fn() }, { stop: vi.fn() }];
  stubBrowser({ mediaDevices: { getUserMedia: async () => ({ getTracks: () => tracks }) } });
  expect(await permissions.requestPermissions()).toBe('granted');
  tracks.forEach(({ stop }) => expect(stop).toHaveBeenCalled());
});

it.each([
  ['without a camera', { video: 'NotFoundError' }, 'granted'],
  ['without a microphone', { video: 'NotFoundError', audio: 'NotFoundError' }, 'missing'],
  ['with a camera that another program uses', { video: 'NotReadableError' }, 'busy'],
  ['that refuses the camera', { video: 'NotAllowedError' }, 'denied'],
])(
  'a browser %s (%o) gives the permission state "%s" for video calls',
  async (_name, failures: Record<string, string>, expected) => {
    const getUserMedia = async (asked: Record<string, boolean>) => {
      const name = Object.keys(failures).find((device) => asked[device]);
      if (name) throw Object.assign(new Error(), { name: failures[name] });
      return { getTracks: () => [] };
    };
    const query = async () => ({ state: 'denied' });
    stubBrowser({ mediaDevices: { getUserMedia }, permissions: { query } });
    expect(await permissions.requestPermissions()).toBe(expected);
  },
);

it('permission counts as granted after the user has allowed only the microphone', async () => {
  const getUserMedia = async () => ({ getTracks: () => [] });
  stubBrowser({ mediaDevices: { getUserMedia }, permissions: { query: async () => ({ state: 'denied' }) } });
  expect(await permissions.checkPermissions()).toBe('denied');
  await permissions.requestPermissions(false);
  expect(await permissions.checkPermissions()).toBe('granted');
});

it.each([
  ['Apple Computer, Inc.', 'Version/17.4 Safari/605.1.15', 'granted'],
  ['Apple Computer, Inc.', 'CriOS/126.0 Safari/604.1', 'prompt'],
])(
  'a browser by "%s" with the user agent "%s" gives the permission state "%s"',
  async (vendor, userAgent, expected) => {
    vi.spyOn(console, 'error').mockReturnValue();
    stubBrowser({ vendor, userAgent });
    expect(await permissions.checkPermissions()).toBe(expected);
  },
);

it('the phone app checks its permissions once the device is ready', async () => {
  const phone = {
    checkPermission: (_: string, answer: (held: object) => void) => answer({ hasPermission: true }),
  };
  const bridge = { plugins: undefined as object | undefined };
  vi.stubGlobal('cordova', bridge);
  const answer = permissions.checkPermissions();
  bridge.plugins = { permissions: phone };
  document.dispatchEvent(new Event('deviceready'));
  expect(await answer).toBe('granted');
});

it('a phone that never becomes ready gives the permission state "prompt"', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('cordova', {});
  const answer = permissions.checkPermissions();
  await vi.advanceTimersByTimeAsync(3000);
  vi.useRealTimers();
  expect(await answer).toBe('prompt');
});

type Ask = (needed: string[], answer: (held: object) => void, fail: () => void) => void;
it.each<[string, Ask | undefined, allows: boolean, string]>([
  ['is missing', undefined, true, 'granted'],
  ['fails', (_needed, _answer, fail) => fail(), true, 'granted'],
  ['never responds', () => undefined, true, 'granted'],
  ['reports a refusal', (_needed, answer) => answer({ hasPermission: false }), true, 'prompt'],
  [
    'reports a late consent',
    (_needed, answer) => setTimeout(answer, 10_000, { hasPermission: true }),
    false,
    'granted',
  ],
])(
  'if the phone plug-in for permissions %s, a permission request gives the state $3',
  async (_name, requestPermissions, webViewAllows, expected) => {
    vi.useFakeTimers();
    vi.spyOn(console, 'warn').mockReturnValue();
    vi.stubGlobal('cordova', { plugins: { permissions: requestPermissions && { requestPermissions } } });
    const getUserMedia = async () => {
      if (!webViewAllows) throw Object.assign(new Error(), { name: 'NotAllowedError' });
      return { getTracks: () => [] };
    };
    stubBrowser({ mediaDevices: { getUserMedia } });
    const answer = permissions.requestPermissions();
    document.dispatchEvent(new Event('deviceready'));
    await vi.advanceTimersByTimeAsync(20_000);
    vi.useRealTimers();
    expect(await answer).toBe(expected);
  },
);
