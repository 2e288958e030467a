import { type ComponentProps, useRef } from 'react';
import { TextInput } from '../../ui/controls/fields';

interface FollowedInputProps extends Omit<ComponentProps<typeof TextInput>, 'onChange' | 'onFocus' | 'onBlur'> {
  /** Gives the ids of the expenses that refer to the record by this text. */
  findExpenses: () => ReadonlySet<string>;
  onChange: (text: string, expenseIds: ReadonlySet<string>) => void;
}

/**
 * A text by which expenses refer to a record. Which of them follow what is typed is settled when the field is entered:
 * on the way to another name it may read like that of a second record, whose expenses stay where they are.
 */
export function FollowedInput({ findExpenses, onChange, ...input }: FollowedInputProps) {
  const followers = useRef<ReadonlySet<string>>(null);
  return (
    <TextInput
      {...input}
      onFocus={() => {
        followers.current ??= findExpenses();
      }}
      onBlur={({ target }) => {
        // While the planner is in another program, the field stays the one with the focus, and its text half-typed.
        if (document.activeElement !== target) followers.current = null;
      }}
      onChange={(text) => onChange(text, followers.current ?? findExpenses())}
    />
  );
}
