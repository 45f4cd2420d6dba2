// Runs the built client without a server, and prints the HTML and the server requests of its first screen.
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { format } from 'node:util';
import { JSDOM } from 'jsdom';

/**
 * The only argument is a JSON text. A non-empty `early` list makes the run start with a socket
 * that is already opening.
 */
const { folder, address, language = 'ro', width = 390, login, early } = JSON.parse(process.argv[2]);
const page = readFileSync(`${folder}/index.html`, 'utf8');
/**
 * The main file's name is taken from the page: a script at /main-1.mjs gives `main-1.mjs`. A page
 * without such a script throws here.
 */
const main = /src="\/(main-[^"]+)"/.exec(page)[1];
const body = '<!doctype html><base href="/"><app></app>';
const { window } = new JSDOM(body, { url: `http://platform.example${address}` });

const NO_IMAGE = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==';

const requests = [];
class SilentSocket {
  static OPEN = 1;
  readyState = SilentSocket.OPEN;
  bufferedAmount = 0;
  constructor(address) {
    this.url = String(address);
    // The socket opens in a simulated timer, so whoever creates it can assign `onopen` after the
    // constructor has returned.
    setTimeout(() => this.onopen());
  }
  send(text) {
    const message = JSON.parse(text);
    const response = { connect: { msg: 'connected', session: 'first' }, ping: { msg: 'pong' } }[message.msg];
    // Answers arrive before `send` returns. Methods and subscriptions are only recorded and stay
    // unanswered, so the screen remains as it is before any server data.
    if (response) this.onmessage({ data: JSON.stringify(response) });
    else if (message.msg === 'method' || message.msg === 'sub') requests.push(message);
  }
}
class Observer {
  observe() {}
  unobserve() {}
  disconnect() {}
}

/** Timers run in simulated time, so that slow and fast machines give the same result. */
const timers = [];
/**
 * `time` moves only when the `beforeExit` handler takes a timer from the queue. Numbers from
 * `count` start at 1, so the 0 returned for an ignored timer clears nothing.
 */
let [time, count] = [0, 0];
function setTimer(work, pause = 0, ...details) {
  // Ignore long timers, which aren't part of the startup.
  if (pause > 200) return 0;
  // A timer of 20 ms set at simulated time 10 is due at 30. Equal times run in the order they were
  // set.
  timers.push({ id: ++count, at: time + pause, run: () => work(...details) });
  timers.sort((a, b) => a.at - b.at || a.id - b.id);
  return count;
}
function clearTimer(id) {
  const at = timers.findIndex((timer) => timer.id === id);
  if (at >= 0) timers.splice(at, 1);
}

const browser = {
  WebSocket: SilentSocket,
  // This promise never settles, so the client sees neither data nor an error, and the pending
  // promise doesn't keep the process alive.
  fetch: () => new Promise(() => undefined),
  IntersectionObserver: Observer,
  ResizeObserver: Observer,
  innerWidth: width,
  // No media query matches, whatever `width` is.
  matchMedia: () => ({ matches: false, addEventListener() {} }),
  scrollTo() {},
  requestAnimationFrame: (draw) => setTimer(draw, 0, time),
  cancelAnimationFrame: clearTimer,
  setTimeout: setTimer,
  clearTimeout: clearTimer,
  // A repeating timer would refill the queue forever, and the screen would never come to rest.
  setInterval: () => 0,
  clearInterval: () => undefined,
};
window.HTMLDialogElement.prototype.close = () => undefined;
window.localStorage.setItem('i18n', language);
if (login) window.sessionStorage.setItem('login', JSON.stringify(login));
/** Globals that must come from JSDOM, although Node.js has its own. */
const DOM = /^((Custom)?Event(Target)?|Abort.+|.+Storage|navigator)$/;
const names = Object.getOwnPropertyNames(window).filter((name) => !(name in globalThis) || DOM.test(name));
for (const name of [...names, 'addEventListener', 'removeEventListener', 'dispatchEvent']) {
  const value = window[name];
  // Functions like `getComputedStyle` need the window as `this`. Classes stay unbound, because a
  // bound class has no `prototype` and can't be extended.
  const isMethod = typeof value === 'function' && /^[a-z]/.test(name);
  Object.defineProperty(globalThis, name, {
    value: isMethod ? value.bind(window) : value,
    configurable: true,
    writable: true,
  });
}
// This must come before the globals are replaced, as it needs real time and the simulated timer
// ignores such a pause. `unref` lets the process become idle earlier.
setTimeout(() => console.error('it never comes to rest'), 120_000).unref();
Object.assign(window, browser);
Object.assign(globalThis, browser);

// The client only logs errors, but an error must stop the build.
console.error = (...details) => {
  process.stderr.write(`${address} can't be opened: ${format(...details)}\n`, () => process.exit(1));
};

if (early) {
  const socket = new SilentSocket(`ws://${window.location.host}/websocket`);
  const received = [];
  socket.onopen = () => socket.send('{"msg":"connect"}');
  socket.onmessage = (event) => received.push(event);
  window.earlySocket = globalThis.earlySocket = { socket, received, requests: early };
}

// Node.js emits `beforeExit` when nothing is left to do. Running one timer through `setImmediate`
// gives it new work, so the event returns after all the consequences of that timer have settled.
// An empty queue means that the screen is at rest.
process.on('beforeExit', () => {
  const next = timers.shift();
  if (next) {
    time = next.at;
    return void setImmediate(next.run);
  }
  const { document } = window;
  const styles = [...document.querySelectorAll('style')].map(({ textContent }) => textContent);
  const [menu, content] = ['main-menu', '#content'].map((part) => document.querySelector(part));
  for (const element of document.querySelectorAll('dialog, router-outlet, [hidden]')) element.remove();
  for (const image of document.querySelectorAll(`img[src^="${window.location.origin}/cdn/"]`))
    image.src = NO_IMAGE;
  // A screen that lacks the menu or the content throws here, and the run fails.
  const picture = [menu, content].map(({ outerHTML }) => outerHTML.replaceAll('<!---->', '')).join('');
  // Exiting in the callback lets a long text reach the pipe completely.
  process.stdout.write(JSON.stringify({ title: document.title, picture, styles, requests }), () =>
    process.exit(),
  );
});
// A static import would run the client before its globals exist.
await import(pathToFileURL(resolve(folder, main)));
