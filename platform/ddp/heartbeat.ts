import type { Socket } from 'node:net';
import type { WebSocket } from 'ws';

const HEARTBEAT_INTERVAL = 10_000;
/** So many pulses without a sign of life, and nobody is there. */
const MAX_MISSED_HEARTBEATS = 3;
/** How long nobody may have been there by then. */
export const HEARTBEAT_TIMEOUT = (MAX_MISSED_HEARTBEATS + 1) * HEARTBEAT_INTERVAL;

/**
 * A phone that has lost its network can't say so, and the network may take minutes to notice. Browsers answer a ping by
 * themselves; while a large file is on its way, each part of it is a sign of life.
 */
export function terminateWhenUnresponsive(socket: WebSocket, line: Socket, beforeEnd: () => void): void {
  let heard = 0;
  let missed = 0;
  const pulse = setInterval(() => {
    missed = line.bytesRead === heard ? missed + 1 : 0;
    heard = line.bytesRead;
    if (missed < MAX_MISSED_HEARTBEATS) return socket.ping();
    beforeEnd();
    socket.terminate();
  }, HEARTBEAT_INTERVAL);
  socket.on('close', () => clearInterval(pulse));
}
