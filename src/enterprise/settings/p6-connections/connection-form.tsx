/*
 * Edits one P6 connection, with fields that depend on its kind. The connection itself belongs to
 * the parent: each keystroke goes through change, which merges the new fields into a whole
 * connection and hands it to onChange, and the next render shows it. The groups of fields share
 * that one change function through FieldsProps. Saving, testing and cancelling are left to the
 * parent's callbacks, and nothing here checks the input before a save.
 */
import { useState } from 'react';
import type { P6Connection } from '../../../interchange/team/connections';
import { compact } from '../../../interchange/values';
import { type Choice, Select } from '../../../ui/controls/choices';
import { Field, NumberInput, TextInput } from '../../../ui/controls/fields';
import { AnswerButtons } from '../../../ui/dialogs/answers';
import { Section } from '../pieces';
import { SecretField, storedSecretHint } from '../secret-field';

type Kind = P6Connection['kind'];

/**
 * The tab's list of connections also takes its labels from here, so each kind needs an entry.
 */
export const p6ConnectionKinds: readonly Choice<Kind>[] = [
  ['eppm', 'P6 EPPM (web services / REST API)'],
  ['p6-sqlserver', 'P6 Professional – SQL Server database'],
  ['p6-oracle', 'P6 Professional – Oracle database'],
  ['p6-sqlite', 'P6 Professional – standalone SQLite file'],
];

const signIns: readonly Choice<NonNullable<P6Connection['auth']>>[] = [
  ['session', 'P6 username and password'],
  ['bearer', 'OAuth token (Oracle-hosted P6)'],
];

/** Who owns the tables where P6 was installed as usual. */
const usualSchemas: Partial<Record<Kind, string>> = { 'p6-sqlserver': 'dbo', 'p6-oracle': 'ADMUSER' };

/**
 * Passed alike to each group of fields, so that a group can be shown or left out without state of
 * its own.
 */
interface FieldsProps {
  connection: P6Connection;
  /** Changes some fields; undefined takes one away. */
  change: (fields: { [Name in keyof P6Connection]?: P6Connection[Name] | undefined }) => void;
  /** What stands in an empty field for a password or token. */
  secretHint: string | undefined;
}

interface ConnectionFormProps {
  connection: P6Connection;
  /** The same as it is stored; undefined for a new one. */
  stored: P6Connection | undefined;
  /** The machine that reaches P6, in words. */
  host: string;
  /**
   * Changes the words of the test button and sets aria-disabled, which does not stop a click; the
   * onTest handler has to ignore one that comes during a check.
   */
  isChecking: boolean;
  onChange: (connection: P6Connection) => void;
  onSave: () => void;
  onTest: () => void;
  onCancel: () => void;
}

/**
 * The callbacks are gathered in "on", which leaves names such as onChange free of clashes with the
 * fields. Choosing another type also resets the schema to the usual one: dbo for SQL Server,
 * ADMUSER for Oracle, and none for the other two, since the lookup gives undefined.
 */
export function ConnectionForm({ connection, stored, host, isChecking, ...on }: ConnectionFormProps) {
  const { name, kind } = connection;
  const fields: FieldsProps = {
    connection,
    // The spread order lets the changed fields win over the present ones.
    change: (change) => on.onChange(compact<P6Connection>({ ...connection, ...change })),
    secretHint: stored && keepsSecret(stored, connection) ? storedSecretHint : undefined,
  };
  return (
    <form
      noValidate
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        on.onSave();
      }}
    >
      <Section title={stored ? 'Edit connection' : 'New connection'}>
        <div className="settings-fields">
          <Field label="Name">
            <TextInput autoFocus value={name} onChange={(name) => fields.change({ name })} />
          </Field>
          <Field label="Type">
            <Select
              value={kind}
              options={p6ConnectionKinds}
              onChange={(kind) => fields.change({ kind, schema: usualSchemas[kind] })}
            />
          </Field>
        </div>
        {kind === 'eppm' && <WebServiceFields {...fields} host={host} />}
        {(kind === 'p6-sqlserver' || kind === 'p6-oracle') && <DatabaseFields {...fields} />}
        {kind === 'p6-sqlite' && (
          <Field label="Path to the P6 Professional database file">
            <TextInput
              spellCheck={false}
              placeholder="C:\Users\planner\Documents\PPMDBSQLite.db"
              value={connection.file ?? ''}
              onChange={(file) => fields.change({ file })}
            />
          </Field>
        )}
        <div className="inline">
          <AnswerButtons ok="Save" onCancel={on.onCancel}>
            <button type="button" className="tb framed" aria-disabled={isChecking} onClick={on.onTest}>
              {isChecking ? 'Checking…' : 'Test connection'}
            </button>
          </AnswerButtons>
        </div>
      </Section>
    </form>
  );
}

/** A stored password or token is never told, and goes only to the place and the user that it was saved for. */
function keepsSecret(stored: P6Connection, connection: P6Connection): boolean {
  // Raw fields are compared, not the defaults shown for them: a stored connection without a port
  // differs from one where 1433 was entered. Fields that neither has are equal, both being
  // undefined. A new name keeps the hint, while a port changed from 1521 to 1522 removes it, and
  // changing it back restores it.
  const destination = ['kind', 'auth', 'url', 'host', 'port', 'user'] as const;
  return destination.every((field) => stored[field] === connection[field]);
}

function WebServiceFields({ host, ...fields }: FieldsProps & { host: string }) {
  // The host here is the machine that reaches P6, in words for the certificate note. It is split
  // off because the database fields use the same name for the database's own host.
  const { connection, change, secretHint } = fields;
  // Absent fields get empty strings so that the inputs stay controlled. Without a stored auth the
  // session sign-in is shown, with username and password. Switching to the token changes auth
  // alone, so what was typed in the other fields is there again on switching back.
  const { url = '', database = '', auth = 'session', token = '' } = connection;
  return (
    <>
      <Field label="REST API address">
        <TextInput
          type="url"
          placeholder="https://p6.example.com/p6ws/restapi"
          value={url}
          onChange={(url) => change({ url })}
        />
      </Field>
      <div className="settings-fields">
        <Field label="Database name (as on the P6 login page)">
          <TextInput
            spellCheck={false}
            placeholder="PMDB"
            value={database}
            onChange={(database) => change({ database })}
          />
        </Field>
        <Field label="Sign-in">
          <Select value={auth} options={signIns} onChange={(auth) => change({ auth })} />
        </Field>
      </div>
      {auth === 'bearer' ? (
        <SecretField label="Token" hint={secretHint} value={token} onChange={(token) => change({ token })} />
      ) : (
        <CredentialFields {...fields} />
      )}
      <CertificateBox {...fields} host={host} />
    </>
  );
}

function DatabaseFields(fields: FieldsProps) {
  const { connection, change } = fields;
  const { kind, host = '', port, service = '', schema = '' } = connection;
  // Decides the label of the service field and the port shown when none is set: 1521 for Oracle,
  // 1433 for SQL Server. That port is for display and enters the connection only once the field is
  // changed. The ?? keeps an entered 0, which || would replace.
  const isOracle = kind === 'p6-oracle';
  return (
    <>
      <div className="settings-fields">
        <Field label="Host">
          <TextInput
            spellCheck={false}
            placeholder="p6-database.company.local"
            value={host}
            onChange={(host) => change({ host })}
          />
        </Field>
        <Field label="Port">
          <NumberInput
            min={0}
            max={65535}
            value={port ?? (isOracle ? 1521 : 1433)}
            onChange={(port) => change({ port })}
          />
        </Field>
      </div>
      <div className="settings-fields">
        <Field label={isOracle ? 'Service name' : 'Database'}>
          <TextInput
            spellCheck={false}
            placeholder="PMDB"
            value={service}
            onChange={(service) => change({ service })}
          />
        </Field>
        <Field label="Schema / owner">
          <TextInput spellCheck={false} value={schema} onChange={(schema) => change({ schema })} />
        </Field>
      </div>
      <CredentialFields {...fields} />
      <p className="settings-note">Use a read-only database login. Vantrel only runs SELECT queries.</p>
    </>
  );
}

/**
 * Shared by the web service and the database forms. Capitalising and spell checking are off
 * because a username must stay exactly as typed.
 */
function CredentialFields({ connection: { user = '', password = '' }, change, secretHint }: FieldsProps) {
  return (
    <div className="settings-fields">
      <Field label="Username">
        <TextInput
          autoComplete="off"
          autoCapitalize="none"
          spellCheck={false}
          value={user}
          onChange={(user) => change({ user })}
        />
      </Field>
      <SecretField label="Password" hint={secretHint} value={password} onChange={(password) => change({ password })} />
    </div>
  );
}

/**
 * The pattern in CertificateBox spells this marker out again, so the two must change together.
 */
const beginMarker = '-----BEGIN CERTIFICATE-----';

function CertificateBox({ connection: { caCert = '' }, change, host }: FieldsProps & { host: string }) {
  // Taken once, on mount. If it followed caCert, clearing the text would fold the box while
  // someone is still working in it. The parent keys the form by connection id, so another
  // connection gets a fresh start.
  const [startsOpen] = useState(caCert !== '');
  // Looks for both markers with something between them, line breaks included, and does not decode
  // the content. The result only decides the warning; saving stays possible. An emptied box passes
  // undefined to change, which takes the field away and with it the warning.
  const isCertificate = /-----BEGIN CERTIFICATE-----[\s\S]+-----END CERTIFICATE-----/.test(caCert);
  return (
    <details className="certificate-box" open={startsOpen}>
      <summary>Company certificate (optional)</summary>
      <p className="settings-note">
        Only needed if the P6 server uses a certificate from your company's own authority and it isn't installed on{' '}
        {host}. Paste the root certificate as PEM text, which starts with {beginMarker}. IT can export it from the
        browser's padlock → certificate → root → export as Base-64.
      </p>
      <textarea
        aria-label="Company certificate"
        rows={4}
        spellCheck={false}
        placeholder={beginMarker}
        value={caCert}
        onChange={({ target }) => change({ caCert: target.value || undefined })}
      />
      {caCert !== '' && !isCertificate && (
        <p className="bad" role="alert">
          That doesn't look like a PEM certificate.
        </p>
      )}
    </details>
  );
}
