/*
 * Edits the mail account that the current backend sends scheduled reports through, and sends a
 * test with it. The stored account is read first and fills the form; until that has worked, the
 * form stays locked and a failure offers another try. What is typed lives apart from what is
 * stored, so the password hint can tell whether the two still belong together. Saving sends the
 * form and then takes it as the stored account.
 */
import { useEffect, useId, useState } from 'react';
import { messageOf } from '../../basics/errors';
import type { SmtpSettings } from '../../interchange/team/connections';
import { configStore } from '../../state/config-store';
import { mayEditConnections } from '../../storage/administration';
import type { StorageBackend } from '../../storage/backend';
import { CheckBox } from '../../ui/controls/choices';
import { Field, NumberInput, TextInput } from '../../ui/controls/fields';
import { ToolButton } from '../../ui/controls/tool-button';
import { ActionMessage, useAction } from '../../ui/use-action';
import { NeedsServer, type SettingsTabProps } from './needs-server';
import { SecretField, storedSecretHint } from './secret-field';
import { submitting } from './server-form';

/** Keeps the account through which scheduled reports are sent, and tries it. */
export function EmailTab(props: SettingsTabProps) {
  const backend = configStore.useValue((state) => state.backend);
  if (!backend.caps.email)
    return <NeedsServer {...props}>Email needs the Vantrel desktop app or a Vantrel Server.</NeedsServer>;
  // The key gives each place its own form, so nothing typed for one backend, a password least of
  // all, is carried over to another.
  return <MailAccount key={backend.place} backend={backend} />;
}

/**
 * Serves both as the form before anything is read and as the account of a backend that has none
 * yet.
 */
const noAccount: SmtpSettings = { host: '', port: 587, secure: false, user: '', password: '', from: '' };

/**
 * Each preset sets only the fields it names. User, password and sender stay as typed, and the last
 * one leaves the host alone too, as it fits many servers.
 */
const smtpPresets: readonly [label: string, values: Partial<SmtpSettings>][] = [
  ['Office 365 / Outlook', { host: 'smtp.office365.com', port: 587, secure: false }],
  ['Gmail', { host: 'smtp.gmail.com', port: 587, secure: false }],
  ['Other (TLS 465)', { port: 465, secure: true }],
];

function MailAccount({ backend }: { backend: StorageBackend }) {
  const [form, setForm] = useState(noAccount);
  // Reading puts the account into the form through setForm, so a successful "Try again" replaces
  // what the form shows.
  const { stored, setStored, failure, load } = useStoredAccount(backend, setForm);
  const [recipient, setRecipient] = useState('');
  const action = useAction();
  const accountForm = useId();
  const mayEdit = mayEditConnections(backend);
  // An empty form must not take the place of an account that could not be read.
  const isLocked = stored === null || !mayEdit;
  // Builds on the form of this render and replaces only the given fields, which lets presets and
  // single inputs share it.
  const change = (values: Partial<SmtpSettings>) => setForm({ ...form, ...values });
  const { host, port, secure, user, password, from } = form;

  // The stored account is updated only once the backend has accepted the form. After a failure the
  // password hint still goes by the earlier account.
  const save = submitting(action, async () => {
    await backend.setSmtp(form);
    setStored(form);
    return 'Saved.';
  });
  // Tests what is typed, saved or not, and is not held back by the lock. A blank recipient is
  // passed as undefined, so the choice of one is left to the backend.
  const test = submitting(action, async ({ say }) => {
    say('Testing…');
    const answer = await backend.testSmtp(form, recipient.trim() || undefined);
    // Thrown so that an answer which came back normally is still shown as a failure.
    if (tellsOfFailure(answer)) throw new Error(answer);
    return answer;
  });

  // Two forms side by side, since HTML forms cannot be nested. Save stands next to Test but
  // belongs to the account form through its form attribute. Enter in the recipient field thus runs
  // the test and does not save.
  return (
    <>
      <p className="muted">
        Scheduled reports are sent through your mail server.{' '}
        {backend.caps.alwaysOn
          ? 'The server sends them on schedule around the clock.'
          : 'The desktop app sends them while it is open; anything missed goes out when you next start it.'}
        {!mayEdit && ' Only an administrator can change the account.'}
      </p>
      <form id={accountForm} className="settings-section" noValidate onSubmit={save}>
        <div className="inline">
          {smtpPresets.map(([label, values]) => (
            <button key={label} type="button" className="tb framed" disabled={isLocked} onClick={() => change(values)}>
              {label}
            </button>
          ))}
        </div>
        <div className="settings-fields">
          <Field label="SMTP server">
            <TextInput
              value={host}
              disabled={isLocked}
              autoCapitalize="none"
              spellCheck={false}
              onChange={(typed) => change({ host: typed })}
            />
          </Field>
          <Field label="Port">
            <NumberInput
              value={port}
              min={0}
              max={65_535}
              disabled={isLocked}
              onChange={(typed) => change({ port: typed })}
            />
          </Field>
        </div>
        <CheckBox
          label="TLS from the start (port 465). Leave off for STARTTLS on 587."
          checked={secure}
          disabled={isLocked}
          onChange={(checked) => change({ secure: checked })}
        />
        <div className="settings-fields">
          <Field label="Username">
            <TextInput
              value={user}
              disabled={isLocked}
              autoComplete="off"
              autoCapitalize="none"
              spellCheck={false}
              onChange={(typed) => change({ user: typed })}
            />
          </Field>
          <SecretField
            label="Password / app password"
            hint={keepsPassword(stored, form) ? storedSecretHint : undefined}
            value={password}
            disabled={isLocked}
            onChange={(typed) => change({ password: typed })}
          />
        </div>
        <Field label="Send as (From)">
          <TextInput
            value={from}
            disabled={isLocked}
            placeholder="Planning team <planning@company.example>"
            onChange={(typed) => change({ from: typed })}
          />
        </Field>
      </form>
      <form className="inline" noValidate onSubmit={test}>
        <button type="submit" form={accountForm} className="tb primary" disabled={isLocked}>
          Save
        </button>
        <TextInput
          title="Send a test to…"
          placeholder="Send a test to…"
          inputMode="email"
          value={recipient}
          onChange={setRecipient}
        />
        <button type="submit" className="tb framed">
          Test
        </button>
      </form>
      {failure && (
        <div className="settings-section">
          <ActionMessage action={{ message: failure, failed: true }} />
          <ToolButton label="Try again" onClick={load} />
        </div>
      )}
      <ActionMessage action={action} />
    </>
  );
}

/** The account as the backend keeps it; null until it has been read once. */
function useStoredAccount(backend: StorageBackend, onRead: (account: SmtpSettings) => void) {
  const [stored, setStored] = useState<SmtpSettings | null>(null);
  const [failure, setFailure] = useState('');
  // Runs when the backend changes and again from "Try again". The old failure is cleared first, so
  // its message and button are gone while reading.
  const load = async () => {
    setFailure('');
    try {
      // No account is a valid answer, unlike an error: the empty one becomes the stored account
      // and unlocks the form for whoever may edit it. After an error, stored stays as it was, null
      // on a first reading, and the lock holds.
      const account = (await backend.getSmtp()) ?? noAccount;
      setStored(account);
      onRead(account);
    } catch (error) {
      setFailure(messageOf(error));
    }
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: what has been typed stays as long as the backend does
  useEffect(() => void load(), [backend]);
  return { stored, setStored, failure, load };
}

/** A stored password is never told, and goes only to the server and the username that it was saved for. */
function keepsPassword(stored: SmtpSettings | null, { host, user }: SmtpSettings): boolean {
  // Changing the host or the user in the form takes the hint away, and typing the old value back
  // restores it. An empty user never counts, or two empty accounts would match and promise a
  // password.
  return stored !== null && user !== '' && stored.user === user && stored.host === host;
}

/** A backend can answer with what went wrong. The letters of an address say nothing of that. */
function tellsOfFailure(answer: string): boolean {
  return /fail|error|invalid|refused|timeout|auth/i.test(answer.replace(/\S+@\S+/g, ''));
}
