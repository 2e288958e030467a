import { type ComponentProps, useState } from 'react';
import type { Choice } from './choices';
import { TextInput } from './fields';

interface SuggestingInputProps extends ComponentProps<typeof TextInput> {
  /** The id of its list of suggestions. */
  list: string;
  /** What could be meant; the first of those that have the typed text are offered. */
  suggestions: () => Iterable<Choice<string>>;
}

/** A longer list would hold up the page. */
const mostSuggestions = 100;

/** A text with suggestions, which are looked for only while it has the focus. */
export function SuggestingInput({ list, suggestions, onBlur, ...input }: SuggestingInputProps) {
  const [hasFocus, setFocus] = useState(false);
  return (
    <>
      <TextInput
        {...input}
        list={list}
        onFocus={() => setFocus(true)}
        onBlur={(event) => {
          setFocus(false);
          onBlur?.(event);
        }}
      />
      <datalist id={list}>
        {hasFocus &&
          [...matches(suggestions(), input.value)].map(([value, label]) => (
            <option key={value} value={value}>
              {label}
            </option>
          ))}
      </datalist>
    </>
  );
}

function matches(suggestions: Iterable<Choice<string>>, typed: string): Map<string, string> {
  const wanted = typed.trim().toLowerCase();
  const found = new Map<string, string>();
  for (const [value, label] of suggestions) {
    if (!`${value} ${label}`.toLowerCase().includes(wanted)) continue;
    found.set(value, label);
    if (found.size === mostSuggestions) break;
  }
  return found;
}
