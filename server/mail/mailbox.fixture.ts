import { once } from 'node:events';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import type { AddressInfo, Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import tls from 'node:tls';
import { type ParsedMail, simpleParser } from 'mailparser';
import { SMTPServer, type SMTPServerOptions } from 'smtp-server';
import type { SmtpSettings } from '../../src/interchange/team/connections';
import { throwAwayCertificate } from '../certificate.fixture';

/** A mail server on this machine that keeps what it is sent. It demands STARTTLS and a password. */
export interface Mailbox {
  /** What a Vantrel Server is set to, to send through it. */
  account: SmtpSettings;
  /** What has come, each with everybody that it was sent to. */
  mails: (ParsedMail & { recipients: string[] })[];
  /** Whom it takes no mail for or from. */
  refused: string[];
  /** It takes connections and never says a word. */
  isSilent: boolean;
  /** It takes a mail and breaks off before it says so. */
  hangsUp: boolean;
  /** With these variables a server in a process of its own trusts it. This process does already. */
  environment: { NODE_EXTRA_CA_CERTS: string };
  close: () => Promise<void>;
}

export async function openMailbox(): Promise<Mailbox> {
  const certificate = throwAwayCertificate();
  const folder = await mkdtemp(join(tmpdir(), 'vantrel-mailbox-'));
  const certificateFile = join(folder, 'certificate.pem');
  await writeFile(certificateFile, certificate.cert);
  const distrust = trust(certificate.cert);

  const admit: NonNullable<SMTPServerOptions['onRcptTo']> = ({ address }, _session, answer) =>
    answer(mailbox.refused.includes(address) ? new Error('No such mailbox') : null);
  const server = new SMTPServer({
    ...certificate,
    disableReverseLookup: true,
    closeTimeout: 100,
    onConnect: (_session, goOn) => {
      if (!mailbox.isSilent) goOn();
    },
    onAuth: ({ username, password }, _session, answer) => {
      const { user, password: expected } = mailbox.account;
      if (username === user && password === expected) answer(null, { user });
      // As some servers do, it repeats what it was sent.
      else answer(new Error(`Wrong password: ${password}`));
    },
    onMailFrom: admit,
    onRcptTo: admit,
    onData: async (stream, { envelope }, answer) => {
      const mail = await simpleParser(stream);
      mailbox.mails.push({ ...mail, recipients: envelope.rcptTo.map(({ address }) => address) });
      if (mailbox.hangsUp) for (const socket of sockets) socket.destroy();
      else answer();
    },
  });
  const sockets: Socket[] = [];
  server.server.on('connection', (socket) => sockets.push(socket));
  // A client that gives up is what some tests are about.
  server.on('error', () => {});
  await once(server.listen(0, '127.0.0.1'), 'listening');

  const mailbox: Mailbox = {
    account: {
      host: '127.0.0.1',
      port: (server.server.address() as AddressInfo).port,
      secure: false,
      user: 'reports',
      password: 'only for the mail server',
      from: 'Planning <planning@site.example>',
    },
    mails: [],
    refused: [],
    isSilent: false,
    hangsUp: false,
    environment: { NODE_EXTRA_CA_CERTS: certificateFile },
    close: async () => {
      distrust();
      await new Promise<void>((closed) => server.close(closed));
      await rm(folder, { recursive: true });
    },
  };
  return mailbox;
}

/** Adds a certificate to those that this process trusts. Node offers that only for its start. */
function trust(certificate: string): () => void {
  const original = tls.createSecureContext;
  tls.createSecureContext = (options) => {
    const made = original(options);
    made.context.addCACert(certificate);
    return made;
  };
  return () => {
    tls.createSecureContext = original;
  };
}
