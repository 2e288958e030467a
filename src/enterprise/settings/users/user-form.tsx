/*
 * Draws the form in which one account is typed, a new one as well as a stored one. It holds no
 * state of its own: each edit goes through `change`, which hands the parent a whole new record,
 * and the parent passes that back in as `record`. Saving and cancelling are left to the callbacks,
 * and nothing here trims or checks what was typed.
 */
import type { FormEvent } from 'react';
import type { AccountRole } from '../../../interchange/team/accounts';
import type { ServerUser } from '../../../interchange/team/administration';
import { type Choice, Select } from '../../../ui/controls/choices';
import { Field, TextInput } from '../../../ui/controls/fields';
import { AnswerButtons } from '../../../ui/dialogs/answers';
import { SecretField } from '../secret-field';
import './user-form.css';

/** An account as it is edited. */
export interface UserRecord extends ServerUser {
  /** Empty to leave it as it is. */
  password: string;
  reason: string;
}

/**
 * The type refuses a value that is no `AccountRole`, but it does not notice a role that is missing
 * here.
 */
const roleChoices: readonly Choice<AccountRole>[] = [
  ['admin', 'Admin'],
  ['planner', 'Planner'],
  ['viewer', 'Viewer'],
];

interface UserFormProps {
  record: UserRecord;
  /** The server has no such account yet. */
  isNew: boolean;
  /**
   * Gets the whole record and not just the field that has changed, so a state setter can be passed
   * as it is.
   */
  onChange: (record: UserRecord) => void;
  onSubmit: (event: FormEvent) => void;
  onCancel: () => void;
}

export function UserForm({ record, isNew, onChange, onSubmit, onCancel }: UserFormProps) {
  // Lays the changed fields over the record of this render: { role: 'viewer' } replaces the role,
  // while the id and what was typed elsewhere stay.
  const change = (fields: Partial<UserRecord>) => onChange({ ...record, ...fields });
  return (
    <form className="user-form" aria-label={isNew ? 'New user' : record.email} noValidate onSubmit={onSubmit}>
      <div className="settings-fields">
        <Field label="Name">
          <TextInput autoComplete="off" autoFocus value={record.name} onChange={(name) => change({ name })} />
        </Field>
        <Field label="Email">
          <TextInput
            inputMode="email"
            autoComplete="off"
            autoCapitalize="none"
            spellCheck={false}
            value={record.email}
            onChange={(email) => change({ email })}
          />
        </Field>
        <Field label="Role">
          <Select value={record.role} options={roleChoices} onChange={(role) => change({ role })} />
        </Field>
        <SecretField
          label={isNew ? 'Password' : 'Password (leave blank to keep)'}
          value={record.password}
          onChange={(password) => change({ password })}
        />
      </div>
      <Field label="Reason (kept in the audit log)">
        <TextInput
          maxLength={500}
          placeholder="New planner for the substation project"
          value={record.reason}
          onChange={(reason) => change({ reason })}
        />
      </Field>
      <div className="inline">
        <AnswerButtons ok="Save" onCancel={onCancel} />
      </div>
    </form>
  );
}
