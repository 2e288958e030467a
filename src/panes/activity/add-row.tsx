import { type ReactNode, useState } from 'react';
import { TextInput } from '../../ui/controls/fields';

interface AddRowProps {
  /** The text of its button. */
  action: string;
  /** Nothing has been typed: undo then belongs to the project. */
  isEmpty: boolean;
  canAdd: boolean;
  onAdd: () => void;
  children: ReactNode;
}

/** The fields of something new with the button that adds it, as Enter does. Its first field then waits for the next one. */
export function AddRow({ action, isEmpty, canAdd, onAdd, children }: AddRowProps) {
  return (
    <form
      className="row"
      data-live={isEmpty || undefined}
      onSubmit={(event) => {
        event.preventDefault();
        if (canAdd) onAdd();
        event.currentTarget.querySelector('input')?.focus();
      }}
    >
      {children}
      <button type="submit" className="tb framed" disabled={!canAdd}>
        {action}
      </button>
    </form>
  );
}

interface NamedTextRowProps {
  action: string;
  nameLabel: string;
  textLabel: string;
  /** A name alone is not enough. */
  needsText?: boolean;
  onAdd: (name: string, text: string) => void;
}

/** The row that adds a text under a new name. */
export function NamedTextRow({ action, nameLabel, textLabel, needsText, onAdd }: NamedTextRowProps) {
  const [name, setName] = useState('');
  const [text, setText] = useState('');
  const add = () => {
    onAdd(name.trim(), text);
    setName('');
    setText('');
  };
  const canAdd = name.trim() !== '' && (!needsText || text.trim() !== '');
  return (
    <AddRow action={action} isEmpty={name === '' && text === ''} canAdd={canAdd} onAdd={add}>
      <TextInput title={nameLabel} placeholder={nameLabel} value={name} onChange={setName} />
      <TextInput title={textLabel} placeholder={textLabel} value={text} onChange={setText} />
    </AddRow>
  );
}
