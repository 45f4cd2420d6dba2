/*
 * Imitates the rooms of a video call for an embedding page. Under `/video-call/`, the path
 * `client.js` delivers the real client library, and every other path delivers the same room page.
 * That page has no video: it only exchanges messages about joining and leaving with its parent
 * window.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { plainPath, reply, RequestHandler } from './request-handler';
import { HTML } from './stand-in-page';

/** The video provider's library. Only the rooms are imitated. */
const libraryFile = createRequire(import.meta.url).resolve('@daily-co/daily-js');

/**
 * Each message repeats the id from the `emb` parameter, so the receiver can tell which call it
 * belongs to. A "leave-meeting" message runs the same handler as the button, so the parent gets
 * "left-meeting" in both cases. "loaded" is sent last, when the handlers are already in place.
 */
const room = `<!doctype html>
<html lang="ro">
  <meta name="viewport" content="width=device-width" />
  <title>Apel video</title>
  <style>
    body { display: grid; place-content: center; gap: 1rem; height: 100vh; margin: 0; color: #fff; background: #1f2d3a; font: 1rem/1.5 system-ui, sans-serif; text-align: center; }
    button { padding: 0.75rem 1.5rem; font: inherit; }
  </style>
  <p>Pagină de test a apelului video.</p>
  <button id="join">Intră în apel</button>
  <div id="call" hidden><p>Ești în apel.</p><button id="leave">Părăsește apelul</button></div>
  <script>
    const callClientId = new URLSearchParams(location.search).get('emb');
    const send = (action) => parent.postMessage({ what: 'iframe-call-message', callClientId, action }, '*');
    const show = (isJoined) => { join.hidden = isJoined; call.hidden = !isJoined; };
    const [join, call, leave] = ['join', 'call', 'leave'].map((id) => document.getElementById(id));
    join.onclick = () => { show(true); send('joined-meeting'); };
    leave.onclick = () => { show(false); send('left-meeting'); };
    addEventListener('message', ({ data }) => data.action === 'leave-meeting' && leave.onclick());
    send('loaded');
  </script>
</html>`;

export const videoCall: RequestHandler = ({ response, url }) => {
  const path = plainPath(url);
  if (!path.startsWith('/video-call/')) return false;
  response.setHeader('cache-control', 'no-store');
  if (path === '/video-call/client.js')
    return reply(response, 'text/javascript; charset=utf-8', readFileSync(libraryFile));
  return reply(response, HTML, room);
};
