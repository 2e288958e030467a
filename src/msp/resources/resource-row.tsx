/*
 * Draws one row of the resource sheet, filled or blank, and turns presses on it into selection and
 * an active cell. The row is matched by its place against two stores: the selected resource in
 * mspUiStore, the active cell and the edit in resourceCellStore. A press writes to both, and the
 * row then redraws from what it reads back. The active column shows ResourceCellEditor in place of
 * its text while an edit is going on.
 */
import { memo, useLayoutEffect, useRef } from 'react';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { resourceColumnsOf } from '../../core/tasks/resources/resource-columns';
import { mspUiStore } from '../../state/msp-ui-store';
import { classNames } from '../../ui/class-names';
import type { SheetPlace } from '../sheet/cell-cursor';
import { Indicator } from '../sheet/sheet-cells';
import { positionTop } from '../sheet/sheet-view';
import { ResourceCellEditor } from './resource-cell-editor';
import { resourceCellStore, resourceCursor } from './resource-cursor';
import { idWidth, indicatorWidth } from './resource-head';

interface ResourceRowProps {
  /** Absent for a blank row. */
  resource: Resource | undefined;
  place: SheetPlace;
  position: number;
  schedule: Schedule;
  isOverallocated: boolean;
  /** Takes the focus, which ends what is being typed. */
  backToSheet: () => void;
}

/** The cells of a resource. It reads for itself whether it is selected, active or edited, so that other rows stay as they are. */
export const ResourceRow = memo(function ResourceRow(props: ResourceRowProps) {
  const { resource, place, position, schedule, isOverallocated, backToSheet } = props;
  const isSelected = mspUiStore.useValue(({ selRes }) => selRes === place);
  // Null in the rows without the active cell, so moving the cell changes this value just in the
  // row it leaves and the row it enters.
  const activeColumn = resourceCellStore.useValue(({ active }) => (active?.place === place ? active.column : null));
  const editing = resourceCellStore.useValue((state) => (state.active?.place === place ? state.editing : null));
  const row = useRef<HTMLDivElement>(null);
  const cellId = (column: string) => `resource-${column}-${position}`;
  const activeId = activeColumn && cellId(activeColumn);
  // Runs when the id of the active cell changes, so also when the row moves to another position,
  // as the position is part of the id.
  useLayoutEffect(() => {
    if (!activeId) return;
    // The row has to stand inside an element with this class, or the next line throws.
    const sheet = row.current!.closest('.msp-sheet-pane')!;
    // The focus stays on the pane; this attribute tells assistive technology which cell is meant.
    sheet.setAttribute('aria-activedescendant', activeId);
    // A cell that is being pressed must stay under the pointer, for the second click.
    if (sheet.matches(':active')) return;
    document.getElementById(activeId)!.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [activeId]);
  // The order matters: an open edit is ended first, by moving the focus, and only then do
  // selection and active cell change. The position is looked up from the place after that, so it
  // does not rest on the one this render was given. A press on the number or the indicator names
  // no column.
  const press = (column?: string) => {
    if (resourceCellStore.getState().editing) backToSheet();
    // A blank row has no id, so pressing it clears the selection.
    mspUiStore.setState({ selRes: resource?.id ?? null });
    resourceCursor.activate(resourceCursor.positionOf(place)!, column);
  };
  // Rows are placed by their top, not by the flow, so the sheet can leave out those out of view.
  // The row index for assistive technology counts from 1 and the header takes 1, so position 0
  // becomes 2. A double click on a cell stops there if editing starts; otherwise it reaches the
  // row, which opens the information of its resource.
  return (
    <div
      ref={row}
      className={classNames(
        'msp-row',
        isSelected && 'selected',
        isOverallocated && 'overallocated',
        editing && 'editing',
      )}
      style={{ top: positionTop(position) }}
      role="row"
      aria-rowindex={position + 2}
      aria-selected={isSelected}
      onDoubleClick={() => resource && mspUiStore.getState().open('resourceInfo')}
    >
      <div className="msp-td right id" style={{ width: idWidth }} role="rowheader" onMouseDown={() => press()}>
        {resource && position + 1}
      </div>
      <div className="msp-td center" style={{ width: indicatorWidth }} role="gridcell" onMouseDown={() => press()}>
        {isOverallocated && <Overallocation />}
      </div>
      {resourceColumnsOf(schedule).map((column) => {
        const isActive = column.key === activeColumn;
        return (
          <div
            key={column.key}
            id={cellId(column.key)}
            className={classNames('msp-td', column.align, isActive && 'active', isActive && editing && 'editing')}
            style={{ width: column.width }}
            role="gridcell"
            onMouseDown={() => press(column.key)}
            onDoubleClick={(event) => resourceCursor.startEditing() && event.stopPropagation()}
          >
            {isActive && editing ? (
              <ResourceCellEditor
                resource={resource}
                column={column}
                position={position}
                schedule={schedule}
                editing={editing}
                backToSheet={backToSheet}
              />
            ) : resource ? (
              column.text(resource, schedule)
            ) : (
              position === 0 && column.key === 'name' && <span className="muted">Type the name of a resource</span>
            )}
          </div>
        );
      })}
    </div>
  );
});

/** The sign of a resource that has more to do on some day than it can. */
export function Overallocation() {
  return <Indicator glyph="◆" title="This resource should be leveled based on a Day by Day setting." cls="bad" />;
}
