import { plainPath, reply, RequestHandler } from './request-handler';
import { HTML } from './stand-in-page';

const client = `window.Daily = {
  createFrame(container) {
    const frame = document.createElement('iframe');
    frame.allow = 'camera; microphone';
    frame.title = document.documentElement.lang === 'en' ? 'Video call' : 'Apel video';
    frame.style = 'width: 100%; height: 100%; border: 0';
    container.append(frame);
    const handlers = {};
    const listen = ({ source, data }) => source === frame.contentWindow && handlers[data]?.();
    addEventListener('message', listen);
    return {
      on: (event, handler) => void (handlers[event] = handler),
      join: ({ url }) => void (frame.src = url),
      destroy() {
        removeEventListener('message', listen);
        frame.remove();
      },
    };
  },
};`;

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
    const tell = (event) => parent.postMessage(event, '*');
    const show = (isJoined) => { join.hidden = isJoined; call.hidden = !isJoined; };
    const [join, call, leave] = ['join', 'call', 'leave'].map((id) => document.getElementById(id));
    join.onclick = () => { show(true); tell('joined-meeting'); };
    leave.onclick = () => { show(false); tell('left-meeting'); };
  </script>
</html>`;

export const videoCall: RequestHandler = ({ response, url }) => {
  const path = plainPath(url);
  if (!path.startsWith('/video-call/')) return false;
  response.setHeader('cache-control', 'no-store');
  if (path === '/video-call/client.js') return reply(response, 'text/javascript; charset=utf-8', client);
  return reply(response, HTML, room);
};
