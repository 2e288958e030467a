/*
 * Lets administrators set the account that mail goes out through, and lets those who are signed in
 * see it without its password and send a test. A body is checked by a schema and then by
 * `complete`, which asks for what a mail cannot do without. A blank password is filled in from the
 * stored account by `withPassword`. Saving and testing both leave an entry in the audit log.
 */
import { z } from 'zod';
import type { SmtpSettings } from '../../src/interchange/team/connections';
import { record, recordAlone } from '../audit/audit-log';
import { aPlainText, bodyOf, checked, kilobyte } from '../http/body';
import type { Call, Route, SignedInCall } from '../http/route';
import { reasonOf } from '../log';
import { Refusal } from '../refusal';
import { sendMail, sendThrough } from './mail';
import { readMailAccount, withPassword, writeMailAccount } from './mail-account';

export const mailRoutes: Route[] = [
  { method: 'GET', path: '/settings/smtp', access: 'viewer', answer: getAccount },
  { method: 'PUT', path: '/settings/smtp', access: 'admin', answer: setAccount },
  { method: 'POST', path: '/settings/smtp/test', access: 'viewer', answer: testAccount },
];

const largestBody = 16 * kilobyte;

const aLine = aPlainText.trim().max(400);

/**
 * The host is in lower case because the stored password opens only for the same host and username.
 * Port 0 stands for the usual one: 465 if `secure`, else 587.
 */
const anAccount: z.ZodType<SmtpSettings> = z
  .object({
    host: aLine.toLowerCase(),
    port: z.int().min(0).max(65_535),
    secure: z.boolean(),
    user: aLine,
    password: z.string().max(1000),
    from: aLine,
  })
  .transform((account) => ({ ...account, port: account.port || (account.secure ? 465 : 587) }));

/** An account that is not set is an empty object. */
async function getAccount({ database }: Call): Promise<Partial<SmtpSettings>> {
  return (await readMailAccount(database)) ?? {};
}

async function setAccount({ database, vault, request, account: { email } }: SignedInCall): Promise<void> {
  const sent = complete(await bodyOf(request, anAccount, largestBody));
  // The stored password is read, sealed again and saved in one transaction with the entry, so
  // neither is kept without the other.
  await database.transaction(async (sql) => {
    await writeMailAccount(sql, vault, await withPassword(sql, vault, sent));
    // Taken out so that the entry never holds the password.
    const { password, ...detail } = sent;
    await record(sql, vault, { actor: email, action: 'settings.smtp', target: sent.host, detail });
  });
}

/**
 * `smtp` is checked later, and only for an administrator; what others send there is ignored.
 */
const aTest = z.object({ smtp: z.unknown(), to: aLine.default('') });

async function testAccount(call: SignedInCall): Promise<{ message: string }> {
  const { database, vault, request, account } = call;
  const { smtp, to } = await bodyOf(request, aTest, largestBody);
  const recipient = to || account.email;
  const mail = {
    to: [recipient],
    cc: [],
    subject: 'Test from Vantrel 4D',
    text: 'This Vantrel Server can send mail. Scheduled reports will come from this address.',
    attachments: [],
  };
  // Whatever others send, only what an administrator has saved is tried: a password could go to a server of their own.
  const send = async () =>
    account.role === 'admin'
      ? sendThrough(await withPassword(database, vault, complete(checked(smtp, anAccount))), mail)
      : sendMail(call, mail);
  const noteAs = (detail: object) =>
    recordAlone(database, vault, { actor: account.email, action: 'settings.smtp.test', target: recipient, detail });
  // An account that is refused as incomplete ends up here as well, since `send` is async. The
  // entry is written before the error goes on to the caller.
  await send().catch(async (error) => {
    await noteAs({ failed: reasonOf(error) });
    throw error;
  });
  await noteAs({});
  return { message: `Sent to ${recipient}.` };
}

function complete(account: SmtpSettings): SmtpSettings {
  if (!account.host) throw new Refusal(400, 'Fill in the SMTP server.');
  // Without a username, `withPassword` would drop the password without a word.
  if (account.password && !account.user) {
    throw new Refusal(400, 'Fill in the username of this password. It is often an email address.');
  }
  // The username stands in only for an empty `from`: "Planning" is refused even if the username is
  // an address.
  if (!(account.from || account.user).includes('@')) {
    throw new Refusal(400, 'Fill in "Send as (From)" with the address that the mails come from.');
  }
  return account;
}
