import { type Ref, useContext, useEffect } from 'react';
import { commitSchedule, commitTyping } from '../../commands/commit-schedule';
import { isReadableText } from '../../core/checks/register-texts';
import { changeRegisterRow, withChangeNoted, withExpenseText, withRegisterText } from '../../core/edits/registers';
import { registerKinds, registerRowName } from '../../core/schedule/registers';
import type { RegisterKind, RegisterRow, Schedule } from '../../core/schedule/schedule';
import { FigureTextInput } from '../../panes/figure-text-input';
import { beforeTyping } from '../../state/history';
import { projectStore } from '../../state/project-store';
import type { Choice } from '../../ui/controls/choices';
import { TextInput } from '../../ui/controls/fields';
import { SuggestingInput } from '../../ui/controls/suggesting-input';
import { OnPaper } from '../../ui/use-printing';

interface CellPlace {
  kind: RegisterKind;
  row: RegisterRow;
  column: string;
}

interface TextCellProps extends CellPlace {
  schedule: Schedule;
  suggestions?: ((schedule: Schedule) => Iterable<Choice<string>>) | undefined;
  /** It usually holds a figure. */
  isFigure?: boolean | undefined;
  ref?: Ref<HTMLInputElement> | undefined;
}

/** Any text. One that its column cannot be read for is marked. */
export function TextCell({ schedule, suggestions, isFigure, ref, ...place }: TextCellProps) {
  const { kind, row, column } = place;
  const text = row.values[column] ?? '';
  const isReadable = isReadableText(schedule, kind, row, column);
  const { id } = row;
  const isOnPaper = useContext(OnPaper);
  // A cell that is taken away with its window or by scrolling loses the focus without a word.
  useEffect(() => (isOnPaper ? undefined : () => noteTyping(kind, id, column)), [kind, id, column, isOnPaper]);
  const input = {
    ref,
    title: isReadable ? text : `${text}: this cannot be read and counts for nothing`,
    'aria-label': cellLabel(place),
    'aria-invalid': !isReadable,
    value: text,
    onChange: (typed: string) => commitText(place, typed),
    onBlur: () => noteTyping(kind, id, column),
  };
  if (isFigure) return <FigureTextInput {...input} />;
  return suggestions ? (
    <SuggestingInput
      {...input}
      list={`${column} ${id}`.replaceAll(' ', '-')}
      suggestions={() => suggestions(schedule)}
    />
  ) : (
    <TextInput {...input} />
  );
}

/** What a cell is called: the column, and which row it is in once that has a name. */
export function cellLabel({ kind, row, column }: CellPlace): string {
  const name = registerRowName(kind, row);
  return name === '' || column === registerKinds[kind].columns[0] ? column : `${column} of ${name}`;
}

/** Takes a text as it is typed, key by key. */
function commitText(place: CellPlace, text: string): void {
  const { kind, row, column } = place;
  const before = rowBeforeTyping(kind, row.id, column);
  const change = (one: RegisterRow) =>
    kind === 'expenses' ? withExpenseText(one, column, text, before) : withRegisterText(one, column, text);
  commitTyping(
    (schedule) => changeRegisterRow(schedule, kind, row.id, change),
    `${registerKinds[kind].title} ${registerRowName(kind, row)}`.trim(),
    fieldOf(kind, row.id, column),
  );
}

/** The row as it was when the typing into one of its cells began; none before the first key. */
function rowBeforeTyping(kind: RegisterKind, id: string, column: string): RegisterRow | undefined {
  const { past, future } = projectStore.getState();
  return beforeTyping(past, future, fieldOf(kind, id, column))?.registers?.[kind]?.find((row) => row.id === id);
}

const fieldOf = (kind: RegisterKind, id: string, column: string) => `${kind} ${id} ${column}`;

/** Notes in the history of an issue what was typed into one of its cells. */
function noteTyping(kind: RegisterKind, id: string, column: string): void {
  if (kind !== 'issues') return;
  const before = rowBeforeTyping(kind, id, column);
  const issue = projectStore.getState().schedule?.registers?.issues?.find((one) => one.id === id);
  if (!before || !issue) return;
  const change = (one: RegisterRow) => withChangeNoted(one, column, before.values[column] ?? '', Date.now());
  const label = `Issue history ${registerRowName(kind, issue)}`.trim();
  commitSchedule((project) => changeRegisterRow(project, kind, id, change), label);
}
