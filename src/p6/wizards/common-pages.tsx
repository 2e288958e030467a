import type { ReactNode } from 'react';
import { Field, TextInput } from '../../ui/controls/fields';

interface IdAndNamePageProps {
  /** What is being made, as in "Activity ID". */
  noun: string;
  code: string;
  name: string;
  onChange: (fields: { code?: string; name?: string }) => void;
  /** Why the ID cannot be taken. */
  fault: string | null;
}

/** The first page of a wizard. */
export function IdAndNamePage({ noun, code, name, onChange, fault }: IdAndNamePageProps) {
  return (
    <>
      <Field label={`${noun} ID`}>
        <TextInput
          data-autofocus
          spellCheck={false}
          aria-invalid={fault !== null}
          value={code}
          onChange={(code) => onChange({ code })}
        />
      </Field>
      <Fault text={fault} />
      <Field label={`${noun} Name`}>
        <TextInput placeholder={`New ${noun}`} value={name} onChange={(name) => onChange({ name })} />
      </Field>
    </>
  );
}

/** The last page: what the wizard is about to add, or why it cannot. */
export function SummaryPage({ fault, children }: { fault: string | null; children: ReactNode }) {
  return (
    <>
      {fault === null ? <p>{children}</p> : <Fault text={fault} />}
      <p className="muted">Turn the wizard off in Edit › User Preferences › Assistance.</p>
    </>
  );
}

function Fault({ text }: { text: string | null }) {
  return (
    text && (
      <small className="bad" role="alert">
        {text}
      </small>
    )
  );
}

/** Why a new record cannot have an ID; null when it can. */
export function idFault(noun: string, code: string, isUsed: (code: string) => boolean): string | null {
  const wanted = code.trim();
  if (wanted === '') return `The ${noun} ID is missing.`;
  return isUsed(wanted) ? `${wanted} is already used.` : null;
}
