import type { Socket } from 'node:net';
import type { WebSocket } from 'ws';

const HEARTBEAT_INTERVAL = 10_000;
const MAX_MISSED_HEARTBEATS = 3;
/** Longest time between a client's last sign of life and the end of its connection, in milliseconds. */
export const HEARTBEAT_TIMEOUT = (MAX_MISSED_HEARTBEATS + 1) * HEARTBEAT_INTERVAL;

/**
 * Terminates a connection whose client is silent, for example because the phone has lost its network. Every received
 * byte counts as a sign of life, so a slow upload keeps the connection open.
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
