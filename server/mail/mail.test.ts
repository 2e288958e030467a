/*
 * Tests mail from the settings to the delivered message, with a running Vantrel Server and SMTP
 * servers on this machine. The server and one backend for each role are shared by the tests of a
 * database, while each test gets a new mailbox whose account is saved as the server's own. So a
 * test may change the stored account, but has to use `mailbox` as it is at that time. Entries in
 * the audit log stay from one test to the next.
 */
import { once } from 'node:events';
import { createServer } from 'node:net';
import { setInterval as every } from 'node:timers/promises';
import { SMTPServer, type SMTPServerOptions } from 'smtp-server';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import type { AccountRole } from '../../src/interchange/team/accounts';
import { serverBackend } from '../../src/storage/server-backend';
import { throwAwayCertificate } from '../certificate.fixture';
import { testDatabases } from '../database/database.fixture';
import type { RunningServer } from '../server';
import { addAccount, type TestSite, testSite } from '../server.fixture';
import { type Mail, sendMail } from './mail';
import { type Mailbox, openMailbox } from './mailbox.fixture';

const mail: Mail = { to: ['ann@site.example'], cc: [], subject: 'Progress', text: 'Hello', attachments: [] };

describe.each(testDatabases)('mail, with %s', (_, databaseUrl) => {
  let site: TestSite;
  let server: RunningServer;
  let mailbox: Mailbox;
  // Filled in `beforeAll`, so it may be used only inside tests and hooks.
  const backends = {} as Record<AccountRole, ReturnType<typeof serverBackend>>;

  beforeAll(async () => {
    site = await testSite(databaseUrl);
    server = await site.start();
    for (const role of ['admin', 'planner', 'viewer'] as const) {
      const { token, user } = await addAccount(server.services.database, role, role);
      backends[role] = serverBackend(server.url, token, user);
    }
  }, 180_000);
  afterAll(() => site.remove());

  beforeEach(async () => {
    mailbox = await openMailbox();
    await backends.admin.setSmtp(mailbox.account);
    // Vitest calls a function that `beforeEach` returns once the test is over, which closes the
    // mailbox.
    return mailbox.close;
  });

  // Reads the tables directly, past the API, to see what is really stored.
  const tables = async () => {
    const rows = await Promise.all(
      ['settings', 'audit_entries'].map((table) => server.services.database.query(`table ${table}`)),
    );
    return JSON.stringify(rows);
  };

  it('brings text and attachments to everybody, and takes no further headers from a name', async () => {
    // If the line breaks got through, "Bcc:" would begin a header of its own.
    const trick = 'Tower\r\nBcc: spy@elsewhere.example\r\n';
    await sendMail(server.services, {
      ...mail,
      cc: ['bob@site.example'],
      subject: trick,
      attachments: [{ filename: `${trick}.pdf`, content: Buffer.from('%PDF'), contentType: 'application/pdf' }],
    });
    const [{ recipients, subject, text, attachments, headers }] = mailbox.mails;
    expect(recipients).toEqual(['ann@site.example', 'bob@site.example']);
    // Each line break has become a blank, so the trick stays part of the subject.
    expect([subject, text]).toEqual([expect.stringContaining('Tower Bcc: spy'), 'Hello']);
    expect(attachments).toMatchObject([{ contentType: 'application/pdf', content: Buffer.from('%PDF') }]);
    expect(headers.has('bcc')).toBe(false);

    // A line break or a comma could make two recipients of one, so such an address is refused
    // instead of being repaired.
    for (const address of [
      'ann@site.example\r\nBcc: spy@elsewhere.example',
      'ann@site.example, spy@elsewhere.example',
    ]) {
      await expect(sendMail(server.services, { ...mail, to: [address] })).rejects.toThrow('not an email address');
    }
  });

  it('says who was refused, and does not call that sent', async () => {
    mailbox.refused = ['bob@site.example'];
    const sending = sendMail(server.services, { ...mail, cc: mailbox.refused });
    // One recipient has got the mail, yet the call fails, and its message names both, so that
    // nobody sends it to everyone again.
    await expect(sending).rejects.toThrow(/went to ann@site.example, but .* refuses bob@site.example\.$/);
    expect(mailbox.mails).toMatchObject([{ recipients: ['ann@site.example'] }]);
  });

  it('says what to do when something in the account is wrong', async () => {
    // The mailbox now refuses the sender's own address, which is why even the unchanged account
    // fails in the first case.
    mailbox.refused = ['planning@site.example'];
    for (const [wrong, advice] of [
      [{}, 'Check "Send as (From)"'],
      [{ user: '' }, 'Fill in the username'],
      [{ user: '', password: '' }, 'Fill in the username and password'],
      [{ port: 1 }, 'Check both'],
    ] as const) {
      // The second case never reaches the mailbox: a password without a username is refused by the
      // settings. In the third there is no sign-in, and in the fourth nothing is expected to
      // listen at port 1.
      await expect(backends.admin.testSmtp({ ...mailbox.account, ...wrong })).rejects.toThrow(advice);
    }
  });

  it('leaves an entry with its recipient when it is only a test, also when it was refused', async () => {
    await backends.viewer.testSmtp(mailbox.account, 'friend@elsewhere.example');
    mailbox.refused = ['nobody@elsewhere.example'];
    await expect(backends.viewer.testSmtp(mailbox.account, mailbox.refused[0])).rejects.toThrow('No such mailbox');
    // The latest entries come first. `seq` and `at` differ from run to run and are left out.
    const tests = (await backends.admin.listAudit({ limit: 2 })).map(({ seq, at, ...entry }) => entry);
    const actor = 'viewer@site.example';
    expect(tests).toEqual([
      { actor, action: 'settings.smtp.test', target: mailbox.refused[0], detail: { failed: expect.any(String) } },
      { actor, action: 'settings.smtp.test', target: 'friend@elsewhere.example', detail: {} },
    ]);
  });

  describe('the password', () => {
    it('is in no answer, in no entry of the log and in the clear in no table', async () => {
      const { password, ...rest } = mailbox.account;
      for (const backend of Object.values(backends)) expect(await backend.getSmtp()).toEqual({ ...rest, password: '' });
      const stored = await tables();
      // Shows that the dump has something in it; the next check would pass on an empty one.
      expect(stored).toContain('settings.smtp');
      expect(stored).not.toContain(password);

      // Saving does not try the password, so a wrong one is stored and fails only when a mail is
      // sent.
      await backends.admin.setSmtp({ ...mailbox.account, password: 'a wrong one' });
      const refusal = await backends.viewer.testSmtp(mailbox.account).catch(String);
      expect(refusal).toContain('does not take the password of reports');
      expect(refusal).not.toContain('a wrong one');
    });

    it('stays when none is typed, but only for its server and its username', async () => {
      const typed = { ...mailbox.account, password: '' };
      await backends.admin.setSmtp({ ...typed, from: 'reports@site.example' });
      // An administrator's blank password is replaced by the stored one, which has outlived the
      // save before with its blank password.
      expect(await backends.admin.testSmtp(typed, 'ann@site.example')).toBe('Sent to ann@site.example.');

      // The sealed password does not open for another host or username, so both calls end before
      // anything is sent.
      for (const other of [{ host: 'elsewhere.example' }, { user: 'other' }]) {
        await expect(backends.admin.setSmtp({ ...typed, ...other })).rejects.toThrow('not stored');
        await expect(backends.admin.testSmtp({ ...typed, ...other })).rejects.toThrow('not stored');
      }
      await sendMail(server.services, mail);
      // The test used the sender that was sent along, the second mail the stored one. The refused
      // attempts left no mail.
      expect(mailbox.mails.map(({ from }) => from?.text)).toEqual([
        '"Planning" <planning@site.example>',
        'reports@site.example',
      ]);
    });

    it('goes nowhere but to the stored server, whatever a viewer sends', async () => {
      const own = await openMailbox();
      // Only the port differs, and it leads to the viewer's own mailbox. No recipient is given, so
      // the test goes to the viewer's address.
      const answer = await backends.viewer.testSmtp({ ...mailbox.account, port: own.account.port, password: '' });
      await own.close();
      expect(answer).toBe('Sent to viewer@site.example.');
      expect([own.mails.length, mailbox.mails.length]).toEqual([0, 1]);
    });

    it.each<[string, SMTPServerOptions, string]>([
      ['offers no encryption', { disabledCommands: ['STARTTLS'] }, 'no encryption'],
      ['nobody vouches for', throwAwayCertificate(), 'certificate'],
    ])('does not go to a server that %s', async (_title, options, reason) => {
      // Collects each password and each mail that gets as far as the relay.
      const heard: unknown[] = [];
      const relay = new SMTPServer({
        ...options,
        authOptional: true,
        allowInsecureAuth: true,
        disableReverseLookup: true,
        // Takes any sign-in, so that only the sender's own caution can keep the password back.
        onAuth: ({ password }, _session, answer) => {
          heard.push(password);
          answer(null, { user: 'anybody' });
        },
        onData: (stream, _session, answer) => {
          heard.push('a mail');
          stream.on('end', answer).resume();
        },
      });
      relay.on('error', () => {});
      await once(relay.listen(0, '127.0.0.1'), 'listening');
      const { port } = Object(relay.server.address());
      await expect(backends.admin.testSmtp({ ...mailbox.account, port })).rejects.toThrow(reason);
      // The relay begins in plain text, so a sender that begins with TLS cannot come to terms with
      // it.
      const fromTheStart = { ...mailbox.account, port, secure: true };
      await expect(backends.admin.testSmtp(fromTheStart)).rejects.toThrow('no TLS from the start');
      // Neither attempt may have given away the password, or even a mail.
      expect(heard).toEqual([]);

      if (options.disabledCommands) {
        // A company's own server that asks for no sign-in needs no encryption.
        await backends.admin.testSmtp({ ...mailbox.account, port, user: '', password: '' });
        // Just the mail: with an empty username no password is offered, even over a connection
        // without encryption.
        expect(heard).toEqual(['a mail']);
      }
      await new Promise<void>((closed) => relay.close(closed));
    });
  });

  it('gives up within a minute on a server that is silent or never comes to an end', async () => {
    // In SMTP the hyphen after 220 says that more lines follow, so this greeting never ends. As a
    // line comes every 20 ms, a limit on silence alone would not notice.
    const trickling = createServer(async (socket) => {
      socket.on('error', () => {});
      for await (const _ of every(20)) if (!socket.write('220-wait\r\n')) break;
    });
    await once(trickling.listen(0, '127.0.0.1'), 'listening');
    // Kept before the spy takes its place, since the spy needs the real one.
    const timeout = AbortSignal.timeout;
    const waits: number[] = [];
    // Notes the wait that was asked for but lets only a hundredth of it pass: 30 seconds would
    // take 0.3.
    vi.spyOn(AbortSignal, 'timeout').mockImplementation((ms) => {
      waits.push(ms);
      return timeout(ms / 100);
    });
    mailbox.isSilent = true;
    await expect(backends.viewer.testSmtp(mailbox.account)).rejects.toThrow('does not answer in time');
    const { port } = Object(trickling.address());
    // Only an administrator can try this port, because a viewer's test goes to the stored account.
    await expect(backends.admin.testSmtp({ ...mailbox.account, port })).rejects.toThrow('does not answer in time');
    expect(Math.max(...waits)).toBeLessThan(60_000);
    // The shortened waits would otherwise hold for the tests after this one.
    vi.restoreAllMocks();
    trickling.close();
  });
});
