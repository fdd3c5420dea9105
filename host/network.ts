/*
 * Answers a host's network questions with Node's own modules. Each call stands alone and shares no
 * state with the others. The two calls that work on raw sockets wrap events in a promise and
 * release their socket whatever the outcome; failures reach the caller as a `HostError` whose code
 * names the cause.
 */
import { createSocket } from 'node:dgram';
import { lookup } from 'node:dns/promises';
import { isIP } from 'node:net';
import { networkInterfaces } from 'node:os';
import { connect } from 'node:tls';
import { type Host, HostError } from '../src/platform/host';

type NetworkCalls = Pick<Host, 'clockOffset' | 'networkInterfaces' | 'lookUp' | 'certificate'>;

/** The seconds from 1900 to 1970. Time servers count from 1900. */
const TO_1970 = 2_208_988_800;

export const network: NetworkCalls = {
  clockOffset: ({ server, timeoutMs }) =>
    new Promise((done, fail) => {
      const socket = createSocket('udp4');
      const end = (error?: HostError) => {
        clearTimeout(timer);
        socket.close();
        if (error) fail(error);
      };
      // Also covers the name lookup, since it starts before `connect`.
      const timer = setTimeout(() => end(new HostError('reply-timeout', `${server} is silent`)), timeoutMs);
      const question = Buffer.alloc(48);
      question[0] = 0x23; // NTP version 4, client mode
      let sent = 0;

      socket.on('error', ({ message }) => end(new HostError('unreachable', message)));
      socket.on('message', (answer) => {
        const received = Date.now();
        // Too short to hold both timestamps. The timer keeps running, so a complete reply can
        // still follow.
        if (answer.length < 48) return;
        // Converts seconds plus a 32-bit binary fraction to Unix milliseconds: a fraction of
        // 0x80000000 adds 500.
        const moment = (at: number) =>
          (answer.readUInt32BE(at) - TO_1970 + answer.readUInt32BE(at + 4) / 2 ** 32) * 1000;
        end();
        // Assumes that the question and the reply took equally long to arrive.
        done(Math.round((moment(32) - sent + moment(40) - received) / 2));
      });
      const [name, port = '123'] = server.split(':');
      // Runs once the name is resolved, so the lookup doesn't distort the measured time.
      socket.on('connect', () => {
        sent = Date.now();
        socket.send(question);
      });
      socket.connect(Number(port), name);
    }),

  networkInterfaces: async () =>
    Object.entries(networkInterfaces())
      .map(([name, entries = []]) => ({
        name,
        addresses: entries
          .filter(({ internal, address }) => !internal && !/^(fe80|169\.254)/.test(address))
          .map(({ address }) => address),
      }))
      .filter(({ addresses }) => addresses.length > 0),
  lookUp: async ({ name }) => {
    try {
      return (await lookup(name, { all: true })).map(({ address }) => address);
    } catch (error) {
      throw new HostError('unreachable', (error as Error).message);
    }
  },
  certificate: ({ name, port, connectMs }) =>
    new Promise((done, fail) => {
      // TLS doesn't permit an IP address as the server name.
      const socket = connect({ host: name, port, servername: isIP(name) ? undefined : name });
      const end = (error: HostError) => (socket.destroy(), fail(error));
      let connected = false;
      // Fires when TCP is connected, before the TLS handshake. Later errors therefore count as
      // `insecure`, earlier ones as `unreachable`.
      socket.on('connect', () => (connected = true));
      socket.on('error', ({ message }) =>
        end(new HostError(connected ? 'insecure' : 'unreachable', message)),
      );
      socket.setTimeout(connectMs, () => end(new HostError('connect-timeout')));
      // Not reached if Node rejects the certificate: that arrives as an error.
      socket.on('secureConnect', () => {
        const { subject, issuer, valid_from, valid_to, fingerprint } = socket.getPeerCertificate();
        socket.destroy();
        const text = (parts: object) =>
          Object.entries(parts)
            .map(([key, value]) => `${key}=${value}`)
            .join(', ');
        // The fingerprint is hex pairs, so "AB:0F" becomes the bytes 171 and 15.
        done({
          subject: text(subject),
          issuer: text(issuer),
          from: Date.parse(valid_from),
          until: Date.parse(valid_to),
          sha1: Uint8Array.from(fingerprint.split(':'), (digits) => parseInt(digits, 16)),
        });
      });
    }),
};
