import type { KeyboardEvent } from 'react';
import { projectStore } from '../../state/project-store';
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import type { MenuEntry } from '../../ui/menus/menu-list';
import { commandsByName } from '../ribbon/commands-by-name';
import { focusSheet } from './focus-sheet';

const setText = (text: string) => projectStore.getState().setGanttFilter({ text });

/** Finds tasks as their names are typed, and offers the commands that are called so. */
export function FindBox() {
  const text = projectStore.useValue(({ ganttFilter }) => ganttFilter.text);
  const answers = commandsByName(text);
  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    if (!['ArrowDown', 'Enter', 'Escape'].includes(event.key) || event.nativeEvent.isComposing) return;
    event.preventDefault();
    const answer = event.currentTarget.nextElementSibling?.querySelector('button');
    if (event.key === 'ArrowDown' && answer) answer.focus();
    else focusSheet();
  };
  return (
    <div className="msp-tell">
      <input
        className="msp-find"
        placeholder="Tell me what you want to do"
        aria-label="Find tasks"
        spellCheck={false}
        value={text}
        onChange={({ target }) => setText(target.value)}
        onKeyDown={onKeyDown}
      />
      {answers.length > 0 && <Answers entries={answers} />}
    </div>
  );
}

/** They are there for as long as the box or one of them has the focus. */
function Answers({ entries }: { entries: readonly MenuEntry[] }) {
  const choose = ({ onClick }: MenuEntry) => {
    // The text named a command, not a task.
    setText('');
    focusSheet();
    onClick?.();
  };
  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: the role comes with the keys
    <div className="msp-answers" aria-label="Commands" {...useToolbarKeys<HTMLDivElement>('vertical')}>
      {entries.map((entry) => (
        <button key={entry.label} type="button" onClick={() => choose(entry)}>
          <span className="mb-check" aria-hidden>
            {entry.checked ? '✓' : entry.icon && <entry.icon size={15} />}
          </span>
          {entry.label}
        </button>
      ))}
    </div>
  );
}
