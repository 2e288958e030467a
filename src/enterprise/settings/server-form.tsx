import { type FormEvent, useState } from 'react';
import { configStore } from '../../state/config-store';
import { serverLogin, serverSetup } from '../../storage/server-request';
import { Field, TextInput } from '../../ui/controls/fields';
import type { Action } from '../../ui/use-action';

/** What has been typed to reach a Vantrel Server. */
interface ServerEntries {
  address: string;
  /** Asked only of the first administrator. */
  name: string;
  email: string;
  password: string;
}

export interface ServerForm extends ServerEntries {
  change: (entries: Partial<ServerEntries>) => void;
}

/** Keeps the entries. The address starts as the stored one, else as the page's own: a server serves the application. */
export function useServerForm(email = ''): ServerForm {
  const [entries, setEntries] = useState<ServerEntries>(() => ({
    address: configStore.getState().config.serverUrl || (location.protocol.startsWith('http') ? location.origin : ''),
    name: '',
    email,
    password: '',
  }));
  return { ...entries, change: (change) => setEntries((before) => ({ ...before, ...change })) };
}

/** Signs in, on a new server as its first administrator. The result is what the configuration needs to work there. */
export async function signIn({ address, name, email, password, change }: ServerForm, isNewServer: boolean) {
  const session = await (isNewServer
    ? serverSetup(address, email, name, password)
    : serverLogin(address, email, password));
  // After a sign-out, the next person at this computer must not find it typed.
  change({ password: '' });
  return { storage: 'server', serverUrl: address, ...session } as const;
}

/** What a form does on Enter or its button. A second press does nothing while the first runs. */
export function submitting(action: Action, work: Parameters<Action['run']>[0]): (event: FormEvent) => void {
  return (event) => {
    event.preventDefault();
    if (!action.busy) void action.run(work);
  };
}

/** The words on the button that sends the form. */
export function signInLabel(isNewServer: boolean): string {
  return isNewServer ? 'Create admin and connect' : 'Sign in';
}

export function AddressField({ form }: { form: ServerForm }) {
  return (
    <Field label="Server address">
      <TextInput
        type="url"
        placeholder="https://vantrel.example.com"
        value={form.address}
        onChange={(address) => form.change({ address })}
      />
    </Field>
  );
}

interface AccountFieldsProps {
  form: ServerForm;
  isNewServer: boolean;
  /** The first of them takes the focus as they appear. */
  takesFocus?: boolean;
}

export function AccountFields({ form, isNewServer, takesFocus = false }: AccountFieldsProps) {
  return (
    <div className="settings-fields">
      {isNewServer && (
        <Field label="Your name">
          <TextInput autoComplete="name" autoFocus value={form.name} onChange={(name) => form.change({ name })} />
        </Field>
      )}
      <Field label="Email">
        <TextInput
          inputMode="email"
          autoComplete="username"
          autoCapitalize="none"
          autoFocus={takesFocus && !isNewServer}
          spellCheck={false}
          value={form.email}
          onChange={(email) => form.change({ email })}
        />
      </Field>
      <Field label={isNewServer ? 'Password (at least 8 characters)' : 'Password'}>
        <TextInput
          type="password"
          autoComplete={isNewServer ? 'new-password' : 'current-password'}
          value={form.password}
          onChange={(password) => form.change({ password })}
        />
      </Field>
    </div>
  );
}
