import { type KeyboardEvent, useMemo, useRef, useState } from 'react';
import type { Choice } from './choices';

interface PickListProps {
  /** Its first line, which it is back on after each choice. */
  prompt: string;
  options: readonly Choice<string>[];
  onPick: (value: string) => void;
  title?: string;
  disabled?: boolean;
  className?: string;
}

/**
 * A list that does something with what is chosen. While it is shut, keys only leaf through it, since each of them would
 * else do something; Enter takes what is shown.
 */
export function PickList({ prompt, options, onPick, ...rest }: PickListProps) {
  const [shown, setShown] = useState('');
  const isLeafing = useRef(false);
  const lines = useMemo(
    () =>
      options.map(([value, label]) => (
        <option key={value} value={value}>
          {label}
        </option>
      )),
    [options],
  );
  const pick = (value: string) => {
    setShown('');
    if (value !== '') onPick(value);
  };
  return (
    <div className="pick-list">
      <select
        {...rest}
        aria-label={prompt}
        value={shown}
        onChange={({ target }) => (isLeafing.current ? setShown(target.value) : pick(target.value))}
        onKeyDown={(event) => {
          isLeafing.current = shown !== '' || !opensList(event);
          if (event.key !== 'Enter' || shown === '') return;
          event.preventDefault();
          pick(shown);
        }}
        onPointerDown={() => {
          isLeafing.current = false;
        }}
        onBlur={() => {
          isLeafing.current = false;
          setShown('');
        }}
      >
        <option value="">{prompt}</option>
        {lines}
      </select>
      {shown !== '' && <small role="status">Enter takes it</small>}
    </div>
  );
}

function opensList({ key, altKey }: KeyboardEvent): boolean {
  const isArrow = key.startsWith('Arrow');
  return key === ' ' || key === 'Enter' || (isArrow && (altKey || navigator.platform.startsWith('Mac')));
}
