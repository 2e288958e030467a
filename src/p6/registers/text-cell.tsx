import { type Ref, useEffect, useRef } from 'react';
import { commitField, commitSchedule } from '../../commands/commit-schedule';
import { isReadableText } from '../../core/checks/register-texts';
import { changeRegisterRow, withChangeNoted, withText } from '../../core/edits/registers';
import { registerKinds, registerRowName } from '../../core/schedule/registers';
import type { RegisterKind, RegisterRow, Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import type { Choice } from '../../ui/controls/choices';
import { TextInput } from '../../ui/controls/fields';
import { SuggestingInput } from '../../ui/controls/suggesting-input';

interface CellPlace {
  kind: RegisterKind;
  row: RegisterRow;
  column: string;
}

interface TextCellProps extends CellPlace {
  schedule: Schedule;
  suggestions?: ((schedule: Schedule) => Iterable<Choice<string>>) | undefined;
  ref?: Ref<HTMLInputElement> | undefined;
}

/** Any text. One that its column cannot be read for is marked. */
export function TextCell({ schedule, suggestions, ref, ...place }: TextCellProps) {
  const { kind, row, column } = place;
  const text = row.values[column] ?? '';
  const isReadable = isReadableText(schedule, kind, column, text);
  const visit = useNotedVisit(place);
  const input = {
    ref,
    title: isReadable ? text : `${text}: this cannot be read and counts for nothing`,
    'aria-label': cellLabel(place),
    'aria-invalid': !isReadable,
    value: text,
    onChange: (typed: string) => commitText(place, typed),
  };
  return suggestions ? (
    <SuggestingInput
      {...input}
      list={`${column} ${row.id}`.replaceAll(' ', '-')}
      suggestions={() => suggestions(schedule)}
    />
  ) : (
    <TextInput {...input} {...visit} />
  );
}

/** What a cell is called: the column, and which row it is in once that has a name. */
export function cellLabel({ kind, row, column }: CellPlace): string {
  const name = registerRowName(kind, row);
  return name === '' || column === registerKinds[kind].columns[0] ? column : `${column} of ${name}`;
}

/** Takes a text as it is typed, key by key. */
function commitText({ kind, row, column }: CellPlace, text: string): void {
  commitField(
    (schedule) => changeRegisterRow(schedule, kind, row.id, (one) => withText(one, column, text)),
    registerKinds[kind].title,
    { id: `${row.id} ${column}`, name: registerRowName(kind, row) },
  );
}

/**
 * Notes in the history of an issue what a visit to one of its cells has changed, once it is left. A cell that is taken
 * away with its window or by scrolling is left too, though it then loses the focus without a word.
 */
function useNotedVisit({ kind, row, column }: CellPlace) {
  const leave = useRef<(() => void) | null>(null);
  const end = () => {
    leave.current?.();
    leave.current = null;
  };
  useEffect(() => () => leave.current?.(), []);
  if (kind !== 'issues') return undefined;
  return {
    onFocus: () => {
      const before = row.values[column] ?? '';
      const { opened } = projectStore.getState();
      leave.current = () => {
        const { schedule, opened: openedNow } = projectStore.getState();
        const issue = schedule?.registers?.issues?.find(({ id }) => id === row.id);
        // The same project may have been opened again meanwhile, with another text.
        if (!issue || openedNow !== opened) return;
        const change = (one: RegisterRow) => withChangeNoted(one, column, before, Date.now());
        const label = `Issue history ${registerRowName(kind, issue)}`.trim();
        commitSchedule((project) => changeRegisterRow(project, kind, row.id, change), label);
      };
    },
    onBlur: end,
  };
}
