import { once } from 'node:events';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import { Duplex } from 'node:stream';
import { TLSSocket } from 'node:tls';
import { expect, it, onTestFinished, vi } from 'vitest';
import { throwAwayCertificate } from '../../certificate.fixture';
import { patience } from '../reach';
import { p6Check } from '../works';

it.each([
  ['', 'Database: 127.0.0.1 has a certificate from an authority that is not trusted here.', false],
  ['yes', 'Database: 127.0.0.1 does not answer in time.', true],
])('an SQL Server gets the password only if it is trusted: "%s"', async (trust, summary, hasSignedIn) => {
  vi.stubEnv('VANTREL_TRUST_SQL_SERVER', trust);
  onTestFinished(() => void vi.unstubAllEnvs());
  // Has to leave time for the TLS handshake, because the trusted case must get as far as sending
  // its sign-in.
  patience.signInMs = 1500;
  const { port, signIns } = await silentSqlServer();
  const connection = { id: '1', name: 'P6', kind: 'p6-sqlserver', host: '127.0.0.1', port } as const;
  const check = await p6Check({ ...connection, service: 'PMDB', user: 'reader', password: 'the secret' });
  expect(check.summary).toBe(summary);
  expect(signIns.length > 0).toBe(hasSignedIn);
});

/** Agrees on encryption with a certificate of its own, takes sign-ins, and says nothing to them. */
async function silentSqlServer() {
  const signIns: Buffer[] = [];
  const sockets: Socket[] = [];
  const certificate = throwAwayCertificate();
  const server = createServer((socket) => {
    sockets.push(socket.on('error', () => {}));
    const send = (type: number, content: Buffer) => {
      const head = Buffer.of(type, 1, 0, 0, 0, 0, 1, 0);
      // The length counts the 8 bytes of the head too: 18 bytes of content give 26.
      head.writeUInt16BE(head.length + content.length, 2);
      socket.write(Buffer.concat([head, content]));
    };
    // The packets of the handshake stand in those of SQL Server.
    const handshake = new Duplex({
      read: () => {},
      write: (content, _, done) => {
        send(0x12, content);
        done();
      },
    });
    // The first packet comes unencrypted and is answered the same way. TLS starts after it, so
    // this listener must run just once.
    socket.once('data', () => {
      const version = [0, 0, 11, 0, 6];
      const encryption = [1, 0, 17, 0, 1];
      send(4, Buffer.of(...version, ...encryption, 0xff, 16, 0, 0, 0, 0, 0, 1));
      const secure = new TLSSocket(handshake, { isServer: true, ...certificate });
      secure.on('data', (signIn) => signIns.push(signIn)).on('error', () => {});
      // Handshake packets lose their head of 8 bytes before TLS sees them. What follows the
      // handshake comes as bare TLS data and is passed on whole.
      socket.on('data', (packet) => handshake.push(packet[0] === 0x12 ? packet.subarray(8) : packet));
    });
  });
  onTestFinished(() => {
    for (const socket of sockets) socket.destroy();
    server.close();
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return { port: (server.address() as AddressInfo).port, signIns };
}
