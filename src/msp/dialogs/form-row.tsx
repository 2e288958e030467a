import type { ReactNode } from 'react';
import { classNames } from '../../ui/class-names';
import { Field } from '../../ui/controls/fields';

interface FormRowProps {
  label: string;
  /** Takes both columns of the dialog. */
  wide?: boolean;
  /** The field. */
  children: ReactNode;
}

/** A caption with the field behind it. A click on the caption leads into the field. */
export function FormRow({ label, wide, children }: FormRowProps) {
  return (
    <Field label={label} className={classNames('form-row', wide && 'wide')}>
      {children}
    </Field>
  );
}
