/*
 * Keeps the WebSockets of one page and refers to them by number. Opening a socket resolves to its
 * number, which the other calls need; incoming texts and the end of a connection go out through
 * `emit` under the same number.
 */
import { WebSocket } from 'ws';
import { type Host, HostError, type HostEvent } from '../src/platform/host';

/**
 * WebSockets with custom request headers, which browsers don't support. The sockets are closed when the page that
 * opened them is closed.
 */
export function sockets(
  emit: (event: HostEvent) => void,
  closed?: AbortSignal,
): Pick<Host, 'openSocket' | 'sendToSocket' | 'closeSocket'> {
  // Holds a socket only from its `open` event until its `close` event.
  const open = new Map<number, WebSocket>();
  let lastNumber = 0;
  closed?.addEventListener('abort', () => {
    for (const socket of open.values()) socket.terminate();
  });

  return {
    openSocket: ({ url, headers, connectMs }, signal) =>
      new Promise((done, fail) => {
        if (signal?.aborted) return fail(new HostError('aborted'));
        const socket = new WebSocket(url, { headers: Object.fromEntries(headers) });
        const number = ++lastNumber;
        const giveUp = () => socket.terminate();
        const connecting = setTimeout(() => {
          // Rejects before terminating, so the error that termination causes can't replace the
          // timeout as the reason.
          fail(new HostError('connect-timeout'));
          giveUp();
        }, connectMs);
        signal?.addEventListener('abort', giveUp, { once: true });

        // Has no effect once the socket is open, because the promise is settled; `close` then
        // reports the end.
        socket.on('error', ({ message }) =>
          fail(new HostError(signal?.aborted ? 'aborted' : 'unreachable', message)),
        );
        socket.on('open', () => {
          clearTimeout(connecting);
          // From here on, the signal of the call no longer ends the socket.
          signal?.removeEventListener('abort', giveUp);
          open.set(number, socket);
          done(number);
        });
        socket.on('message', (data: Buffer) =>
          emit({ type: 'socket-text', socket: number, text: data.toString() }),
        );
        socket.on('close', (code, reason) => {
          clearTimeout(connecting);
          // A socket that never opened isn't in the map, so a failed attempt only rejects and
          // emits no event.
          if (open.delete(number))
            emit({ type: 'socket-closed', socket: number, code, reason: reason.toString() });
        });
      }),
    sendToSocket: ({ socket: number, text }) =>
      new Promise((done, fail) => {
        const socket = open.get(number);
        if (!socket) return fail(new HostError('unreachable', 'the socket is closed'));
        socket.send(text, (error) => (error ? fail(new HostError('cut', error.message)) : done()));
      }),
    // The entry stays until `close` fires, so the page still gets `socket-closed`. An unknown
    // number is ignored.
    closeSocket: async ({ socket }) => open.get(socket)?.close(),
  };
}
