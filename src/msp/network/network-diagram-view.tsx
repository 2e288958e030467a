/*
 * Shows the network of a schedule in a scrolling pane, with one selected box that the keyboard
 * moves. The schedule becomes a layout, then ways for its links, then a placed network in pixels,
 * from which the screen and the printed pages are both drawn. The scroll window decides which
 * boxes and lines are rendered. The selection itself lives in the project store: keys and presses
 * write it there, and the box read back from it is what gets scrolled into view.
 */
import { type KeyboardEvent, useId, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { neighbourOf } from '../../core/layouts/network';
import { lastingWays } from '../../core/layouts/network-ways';
import type { Schedule } from '../../core/schedule/schedule';
import { lastingNetworkDiagram } from '../../core/tasks/views/network-diagram';
import type { Area } from '../../panes/gantt/link-routes';
import { boxesIn, cornerOf, placeNetwork } from '../../panes/network/placed-network';
import { networkPages } from '../../panes/printing/network-pages';
import { usePrintedPages } from '../../panes/printing/printed-drawing';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { EmptyList } from '../../ui/controls/empty-list';
import { takeFreeFocus } from '../../ui/focus';
import { wayOfKey } from '../../ui/keys';
import { useScrollWindow } from '../../ui/rows/use-scroll-window';
import { columnPitch, diagramForm, drawingSize, drawnArea, rowPitch } from './diagram-geometry';
import { LinkLines } from './network-links';
import './network.css';
import { PrintedNetwork } from './printed-network';
import { TaskBox } from './task-box';
import { useBoxInSight } from './use-box-in-sight';

/** The tasks of the open project as boxes in columns by logic, joined by the lines of their links. */
export function NetworkDiagramView({ schedule }: { schedule: Schedule }) {
  // React calls the initializer once per mount, so the function it returns, with whatever that
  // remembers, stays the same from one rendering to the next.
  const [layoutOf] = useState(lastingNetworkDiagram);
  const [waysOf] = useState(lastingWays);
  const layout = layoutOf(schedule);
  const ways = waysOf(layout, schedule);
  // Placed anew only when the layout or the ways are other objects than before.
  const network = useMemo(() => placeNetwork(layout, ways, diagramForm), [layout, ways]);
  const pane = useRef<HTMLDivElement>(null);
  // Undefined when nothing is selected or the selected task has no box in this layout. The code
  // below has to cope with both.
  const box = projectStore.useValue(({ selectedActivity }) => layout.boxes.get(selectedActivity ?? ''));
  // Before the window is read, so that the first drawing shows the selected task.
  const press = useBoxInSight(pane, network, box);
  const { left, top, width, height } = useScrollWindow(pane, { columnWidth: columnPitch, rowHeight: rowPitch });
  // Taken apart into numbers, so that an equal window gives the same area object and LinkLines,
  // which is memoized, need not draw again.
  const area = useMemo(() => drawnArea({ left, top, width, height }), [left, top, width, height]);
  const inView = useMemo(() => boxesIn(network, area), [network, area]);
  // Assistive technology follows the selected box, so it is there also while it is out of view.
  const drawn = box && !inView.includes(box) ? [...inView, box] : inView;
  // Keeps the element ids unique in the page. The boxes and aria-activedescendant must both build
  // theirs from it, or the selected box is not announced.
  const ids = useId();
  const draw = (area: Area) => <PrintedNetwork network={network} area={area} />;
  usePrintedPages((room) => networkPages(network, room, draw));

  useLayoutEffect(() => takeFreeFocus(pane.current), []);

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return;
    // A page is two rows less than fit the pane, but at least one: a height of 600 holds 5 rows of
    // 110, which gives a step of 3.
    const way = wayOfKey(event.key, Math.max(1, Math.floor(height / rowPitch) - 2));
    // With no box selected, a movement key leads to the first box of the first column that has
    // one.
    const next = way && (box ? neighbourOf(layout, box, ...way) : layout.columns.find(({ length }) => length > 0)?.[0]);
    if (next) projectStore.getState().selectActivity(next.id);
    else if (event.key === 'Enter' && box) mspUiStore.getState().open('taskInfo');
    else return;
    // Reached only when the key did something. Otherwise the event goes on to the browser and to
    // outer handlers.
    event.preventDefault();
    event.stopPropagation();
  };
  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole lint/a11y/noStaticElementInteractions: it always has a role
    <div
      ref={pane}
      className="msp-network painted"
      role={layout.boxes.size > 0 ? 'listbox' : 'group'}
      aria-label="Network diagram"
      aria-activedescendant={box && ids + box.id}
      tabIndex={0}
      data-takes-keys
      onKeyDown={onKeyDown}
    >
      {layout.boxes.size === 0 && <EmptyList of="active tasks">Add one with the Insert key.</EmptyList>}
      <div className="msp-network-drawing" role="none" style={drawingSize(network)}>
        <LinkLines network={network} area={area} />
        {drawn.map((each) => (
          <TaskBox
            key={each.id}
            elementId={ids + each.id}
            taskId={each.id}
            {...cornerOf(network, each)}
            onPress={press}
          />
        ))}
      </div>
    </div>
  );
}
