// Opens the built client as a browser would, while no question gets an answer, and prints what it has drawn and asked by
// then: the page can do the same before the client is here.
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { JSDOM } from 'jsdom';

const { folder, address, language = 'ro', width = 390, login } = JSON.parse(process.argv[2]);
const page = readFileSync(`${folder}/index.html`, 'utf8');
const main = /src="\/(main-[^"]+)"/.exec(page)[1];
const body = '<!doctype html><base href="/"><app></app>';
const { window } = new JSDOM(body, { url: `http://platform.example${address}` });

const NO_IMAGE = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==';

const questions = [];
class SilentSocket {
  static OPEN = 1;
  readyState = SilentSocket.OPEN;
  bufferedAmount = 0;
  constructor() {
    setTimeout(() => this.onopen());
  }
  send(text) {
    const message = JSON.parse(text);
    if (message.msg === 'connect') this.onmessage({ data: '{"msg":"connected","session":"first"}' });
    else questions.push(message);
  }
}
class Observer {
  observe() {}
  disconnect() {}
}

// What the client expects of a browser, and what the imitation lacks.
const later = globalThis.setTimeout;
const browser = {
  WebSocket: SilentSocket,
  IntersectionObserver: Observer,
  ResizeObserver: Observer,
  innerWidth: width,
  matchMedia: () => ({ matches: false, addEventListener() {} }),
  scrollTo() {},
  requestAnimationFrame: (draw) => later(draw),
  cancelAnimationFrame: clearTimeout,
  // Whatever waits for longer isn't part of the start.
  setTimeout: (work, pause) => (pause > 200 ? later(work, pause).unref() : later(work, pause)),
};
window.HTMLDialogElement.prototype.close = () => undefined;
window.localStorage.setItem('i18n', language);
if (login) window.localStorage.setItem('login', JSON.stringify(login));
/** The browser's own, where Node has something of the same name. */
const DOM = /^((Custom)?Event(Target)?|Abort.+|.+Storage|navigator)$/;
const names = Object.getOwnPropertyNames(window).filter((name) => !(name in globalThis) || DOM.test(name));
for (const name of [...names, 'addEventListener', 'removeEventListener', 'dispatchEvent']) {
  const value = window[name];
  const isMethod = typeof value === 'function' && /^[a-z]/.test(name);
  Object.defineProperty(globalThis, name, {
    value: isMethod ? value.bind(window) : value,
    configurable: true,
    writable: true,
  });
}
Object.assign(window, browser);
Object.assign(globalThis, browser);

process.on('beforeExit', () => {
  const { document } = window;
  const styles = [...document.querySelectorAll('style')].map(({ textContent }) => textContent);
  const [menu, content] = ['main-menu', '#content'].map((part) => document.querySelector(part));
  for (const element of document.querySelectorAll('dialog, router-outlet, [hidden]')) element.remove();
  // Their place is enough: each deployment has them at another address.
  for (const image of document.querySelectorAll(`img[src^="${window.location.origin}/cdn/"]`))
    image.src = NO_IMAGE;
  const picture = [menu, content].map(({ outerHTML }) => outerHTML.replaceAll('<!---->', '')).join('');
  process.stdout.write(JSON.stringify({ picture, styles, questions }), () => process.exit());
});
await import(resolve(folder, main));
