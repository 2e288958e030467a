import { createTransport, type SendMailOptions } from 'nodemailer';
import { isAddress } from '../../src/core/reports/addresses';
import type { SmtpSettings } from '../../src/interchange/team/connections';
import { reasonOf } from '../log';
import { Refusal } from '../refusal';
import type { Services } from '../services';
import { readMailAccount, withPassword } from './mail-account';

export interface Mail {
  to: string[];
  cc: string[];
  subject: string;
  text: string;
  attachments: { filename: string; content: Buffer; contentType: string }[];
}

/** Sends a mail through the stored account. Rejects with a sentence for the planner, within a minute. */
export async function sendMail(services: Services, mail: Mail): Promise<void> {
  await sendThrough(await accountFor(services, mail), mail);
}

type Recipients = Pick<Mail, 'to' | 'cc'>;

/** The stored account with its password, for a mail to somebody. What can be refused before the mail is made, is. */
export async function accountFor({ database, vault }: Services, recipients: Recipients): Promise<SmtpSettings> {
  const account = await readMailAccount(database);
  if (!account) {
    throw new Refusal(404, 'No mail account is set up. An administrator does that in Settings → Email.');
  }
  checkRecipients(recipients);
  return withPassword(database, vault, account);
}

/** The mail server has failed, and nobody has got the mail. A little later it may take it. */
export class MailServerFailure extends Refusal {}

const patienceMs = 50_000;
/** For a server that never answers. */
const connectionPatienceMs = 20_000;

/** The same through any account, which has its password. */
export async function sendThrough(account: SmtpSettings, { to, cc, ...content }: Mail): Promise<void> {
  checkRecipients({ to, cc });
  const { host, port, secure, user, password, from } = account;
  const transport = createTransport({
    host,
    port,
    secure,
    ...(user && { auth: { user, pass: password } }),
    // A company's own server often takes mail without a sign-in and without encryption. No password is on its way then.
    requireTLS: user !== '' || port === 587,
    connectionTimeout: connectionPatienceMs,
  });
  let isWithServer = false;
  transport.use('stream', ({ message }, goOn) => {
    // It is read only while it goes out.
    message.processFunc((content) => content.once('end', () => (isWithServer = true)));
    goOn();
  });
  const mail: SendMailOptions & { signal: AbortSignal } = {
    ...content,
    from: from || user,
    // Records are taken as they are; a text would be searched for further addresses.
    to: to.map(asRecord),
    cc: cc.map(asRecord),
    signal: AbortSignal.timeout(patienceMs),
  };
  const { accepted, rejected } = await transport.sendMail(mail).catch((error) => {
    const { responseCode } = Object(error);
    // A mail that went out without an answer may have arrived. A "no" for good, as to a wrong password, is no failure.
    const mayBeTaken = responseCode ? responseCode < 500 : !isWithServer;
    throw new (mayBeTaken ? MailServerFailure : Refusal)(424, failureOf(error, account));
  });
  if (rejected.length === 0) return;
  throw new Refusal(
    424,
    `The mail went to ${accepted.join(', ')}, but the mail server refuses ${rejected.join(', ')}.`,
  );
}

function checkRecipients({ to, cc }: Recipients): void {
  const recipients = [...to, ...cc];
  if (recipients.length === 0) throw new Refusal(400, 'This mail has no recipient.');
  const wrong = recipients.filter((address) => !isAddress(address));
  if (wrong.length > 0) throw new Refusal(400, `This is not an email address: ${wrong.join(', ')}.`);
}

function asRecord(address: string) {
  return { name: '', address };
}

/** What went wrong and what to do. What a mail server says to a sign-in is kept back: some repeat what was sent. */
function failureOf(error: unknown, { host, port, secure, user, from }: SmtpSettings): string {
  const { code, originalCode = '', command, response, responseCode, rejected } = Object(error);
  const reason = response ? response.replace(/\s+/g, ' ') : reasonOf(error);
  const server = `The mail server ${host}`;
  if (originalCode === 'ERR_SSL_WRONG_VERSION_NUMBER') {
    return `${server} has no TLS from the start on port ${port}. Leave it off, or choose port 465.`;
  }
  if (/CERT|SIGNATURE/.test(originalCode)) {
    return `${server} has a certificate that is not trusted (${reason}). If your company issued it, give NODE_EXTRA_CA_CERTS its authority: see “How to run a server for your team” in Settings › Data & sign-in.`;
  }
  if (responseCode === 530) return `${server} wants a sign-in. Fill in the username and password in Settings → Email.`;
  switch (code) {
    case 'EAUTH':
      return `${server} does not take the password of ${user}. Some providers ask for an app password, or for SMTP to be switched on for the mailbox.`;
    case 'EABORT':
    case 'ETIMEDOUT':
      return port === 465 && !secure
        ? `${server} does not answer in time. Port 465 needs "TLS from the start" in Settings → Email.`
        : `${server} does not answer in time. Check its name and port in Settings → Email.`;
    case 'ETLS':
      return `${server} offers no encryption on port ${port}. Check the port in Settings → Email.`;
    case 'EDNS':
    case 'ECONNECTION':
    case 'ESOCKET':
      return `Cannot reach the mail server ${host} on port ${port} (${reason}). Check both in Settings → Email; the usual port is 587.`;
  }
  if (command === 'MAIL FROM') {
    return `${server} takes no mail from ${from || user} (${reason}). Check "Send as (From)" in Settings → Email.`;
  }
  return `${server} does not take the mail${rejected ? ` for ${rejected.join(', ')}` : ''} (${reason}).`;
}
