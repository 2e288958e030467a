import { type ComponentProps, useState } from 'react';
import type { Choice } from './choices';
import { TextInput } from './fields';

interface SuggestingInputProps extends ComponentProps<typeof TextInput> {
  /** The id of its list of suggestions. */
  list: string;
  /** What could be meant, looked for when the field gets the focus. The first that have the typed text are offered. */
  suggestions: () => Iterable<Choice<string>>;
}

/** A longer list would hold up the page. */
const mostSuggestions = 100;

/** A text with suggestions while it has the focus. */
export function SuggestingInput({ list, suggestions, onBlur, ...input }: SuggestingInputProps) {
  const [known, setKnown] = useState<readonly Choice<string>[]>([]);
  return (
    <>
      <TextInput
        {...input}
        list={list}
        onFocus={() => setKnown([...suggestions()])}
        onBlur={(event) => {
          setKnown([]);
          onBlur?.(event);
        }}
      />
      <datalist id={list}>
        {[...matches(known, input.value)].map(([value, label]) => (
          <option key={value} value={value}>
            {label}
          </option>
        ))}
      </datalist>
    </>
  );
}

function matches(known: readonly Choice<string>[], typed: string): Map<string, string> {
  const wanted = typed.trim().toLowerCase();
  const found = new Map<string, string>();
  for (const [value, label] of known) {
    if (!`${value} ${label}`.toLowerCase().includes(wanted)) continue;
    found.set(value, label);
    if (found.size === mostSuggestions) break;
  }
  return found;
}
