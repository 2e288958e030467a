/*
 * Holds a name and a text while they are typed, hands both to the caller through onAdd, then
 * empties itself for the next pair.
 */
import { useState } from 'react';
import { AddRow } from '../../ui/controls/add-row';
import { TextInput } from '../../ui/controls/fields';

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
    // The name goes out trimmed but the text exactly as typed.
    onAdd(name.trim(), text);
    setName('');
    setText('');
  };
  // Spaces alone do not count as a name, nor as a text where needsText is set.
  const canAdd = name.trim() !== '' && (!needsText || text.trim() !== '');
  return (
    <AddRow className="row" action={action} isEmpty={name === '' && text === ''} canAdd={canAdd} onAdd={add}>
      <TextInput title={nameLabel} placeholder={nameLabel} value={name} onChange={setName} />
      <TextInput title={textLabel} placeholder={textLabel} value={text} onChange={setText} />
    </AddRow>
  );
}
