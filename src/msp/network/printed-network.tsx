/*
 * Draws the boxes and lines of one area without a scroll window or selection handling. Boxes keep
 * their place in the whole diagram, and their ids have a prefix of their own beside those on
 * screen.
 */
import type { Area } from '../../panes/gantt/link-routes';
import { boxesIn, cornerOf, type PlacedNetwork } from '../../panes/network/placed-network';
import { LinkLines } from './network-links';
import { TaskBox } from './task-box';

/** An area of the diagram on paper. */
export function PrintedNetwork({ network, area }: { network: PlacedNetwork; area: Area }) {
  return (
    <>
      <LinkLines network={network} area={area} />
      {boxesIn(network, area).map((box) => (
        <TaskBox
          key={box.id}
          elementId={`printed-${box.id}`}
          taskId={box.id}
          {...cornerOf(network, box)}
          onPress={() => {}}
        />
      ))}
    </>
  );
}
