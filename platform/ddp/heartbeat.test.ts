/*
 * Simulates a client whose every ping adds 6 received bytes, then silences it and expects one
 * termination.
 */
import { EventEmitter } from 'node:events';
import type { Socket } from 'node:net';
import { expect, test, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { terminateWhenUnresponsive } from './heartbeat';

test('a connection is terminated soon after its client stops responding', () => {
  vi.useFakeTimers();
  const line = { bytesRead: 0 };
  const socket = Object.assign(new EventEmitter(), {
    ping: vi.fn(() => void (line.bytesRead += 6)),
    terminate: vi.fn(() => void socket.emit('close')),
  });
  const beforeEnd = vi.fn();
  terminateWhenUnresponsive(socket as unknown as WebSocket, line as Socket, beforeEnd);
  vi.advanceTimersByTime(600_000);
  expect(socket.terminate).not.toHaveBeenCalled();
  // The beat at 610 s still sees the last reply. Those at 620, 630 and 640 s miss, so the
  // connection ends within the 60 s.
  socket.ping.mockImplementation(() => undefined);
  vi.advanceTimersByTime(60_000);
  expect(socket.terminate).toHaveBeenCalledOnce();
  expect(beforeEnd).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
