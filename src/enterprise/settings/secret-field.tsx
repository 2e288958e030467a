import { Field, TextInput } from '../../ui/controls/fields';

export const storedSecretHint = 'Stored. Leave empty to keep it.';

interface SecretFieldProps {
  label: string;
  /** What stands in the empty field. */
  hint?: string | undefined;
  value: string;
  disabled?: boolean;
  onChange: (value: string) => void;
}

/** Takes a password or token that is somebody else's: a browser must not fill in the user's own. */
export function SecretField({ label, hint, ...input }: SecretFieldProps) {
  return (
    <Field label={label}>
      <TextInput type="password" autoComplete="new-password" placeholder={hint} {...input} />
    </Field>
  );
}
