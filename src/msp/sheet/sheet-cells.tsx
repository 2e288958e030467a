import { Ban, CalendarClock, Check, Diamond, type LucideIcon, StickyNote } from 'lucide-react';
import type { CSSProperties, PointerEvent, ReactNode } from 'react';
import { recordOfRow } from '../../core/tasks/sheet/columns';
import { type TaskIndicator, taskIndicators } from '../../core/tasks/sheet/indicators';
import type { MspColumn, MspSheetContext, MspSheetRow } from '../../core/tasks/sheet/records';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { showCutText } from '../../ui/controls/cut-text';
import { TaskModeIcon } from './task-mode-icon';

/** How cells look, on the screen and on paper. */
export interface CellLook {
  context: MspSheetContext;
  /** Outline numbers stand before the names. */
  hasOutlineNumbers: boolean;
}

export function rowClass(row: MspSheetRow | undefined): string {
  return classNames('msp-row', row?.kind ?? 'blank', row?.a?.inactive && 'inactive');
}

/** Of the cells of a column and of its title. */
export function columnClass({ key, align }: MspColumn): string {
  return classNames(align, (key === 'id' || key === 'name') && key);
}

/** The style sheet indents names by this, also while they are typed. */
export function cellStyle(row: MspSheetRow | undefined, { key, width }: MspColumn): CSSProperties {
  return key === 'name' ? ({ width, '--indent': `${indentOf(row?.depth)}px` } as CSSProperties) : { width };
}

/** How far a name is indented, in pixels, beside the mark that may stand before it. */
export function indentOf(depth = 0): number {
  return 4 + 14 * depth;
}

export function cellContent(row: MspSheetRow, column: MspColumn, look: CellLook): ReactNode {
  if (column.key === 'name') return <NameCell row={row} column={column} look={look} />;
  if (column.key === 'ind') return row.a && <Indicators task={row.a} />;
  if (column.key === 'mode') return <ModeCell row={row} text={column.text(row, look.context)} />;
  return column.text(row, look.context);
}

/** Gives a cell whose text has no room a tooltip with all of it. The names and the signs have tooltips of their own. */
export function showCutCell({ target }: PointerEvent): void {
  const cell = (target as Element).closest<HTMLElement>('.msp-td:not(.name, .center, .editing)');
  if (cell) showCutText(cell);
}

function NameCell({ row, column, look }: { row: MspSheetRow; column: MspColumn; look: CellLook }) {
  const { kind, id, collapsed } = row;
  const { context, hasOutlineNumbers } = look;
  const name = column.text(row, context);
  const record = hasOutlineNumbers && recordOfRow(row);
  const number = record && context.outline(record);
  return (
    <>
      {kind === 'wbs' ? (
        <button
          type="button"
          className="msp-toggle"
          tabIndex={-1}
          aria-label={collapsed ? 'Expand' : 'Collapse'}
          onClick={() => projectStore.getState().toggleWbs(id!)}
          onDoubleClick={(event) => event.stopPropagation()}
        >
          {collapsed ? '▷' : '◢'}
        </button>
      ) : (
        <span className="msp-toggle">{kind === 'project' && '◢'}</span>
      )}
      <span className="msp-name">{number ? `${number} ${name}` : name}</span>
    </>
  );
}

/** Drawn, because not every computer has letters for these signs. */
const signs: Record<string, LucideIcon> = {
  '✔': Check,
  '◆': Diamond,
  '▦': CalendarClock,
  '🗒': StickyNote,
  '⊘': Ban,
};

function Indicators({ task }: { task: NonNullable<MspSheetRow['a']> }) {
  return taskIndicators(task).map((indicator) => <Indicator key={indicator.glyph} {...indicator} />);
}

/** A sign in the column of indicators. */
export function Indicator({ glyph, title, cls }: TaskIndicator) {
  const Sign = signs[glyph];
  return (
    <span className={classNames('msp-indicator', cls)} title={title} role="img" aria-label={title}>
      <Sign size={12} strokeWidth={2.5} />
    </span>
  );
}

function ModeCell({ row, text }: { row: MspSheetRow; text: string }) {
  if (row.kind !== 'task' && row.kind !== 'wbs') return null;
  return (
    <span className="msp-mode-cell" role="img" aria-label={text} title={text}>
      <TaskModeIcon manual={row.a?.taskMode === 'manual'} />
    </span>
  );
}
