import type { NetworkLayout } from '../../core/layouts/network';
import type { Schedule } from '../../core/schedule/schedule';
import type { Area } from '../../panes/gantt/link-routes';
import { boxesIn, cellsIn } from './diagram-geometry';
import { LinkLines } from './network-links';
import { TaskBox } from './task-box';

interface PrintedNetworkProps {
  schedule: Schedule;
  layout: NetworkLayout;
  area: Area;
}

/** An area of the diagram on paper. */
export function PrintedNetwork({ schedule, layout, area }: PrintedNetworkProps) {
  return (
    <>
      <LinkLines schedule={schedule} layout={layout} area={area} />
      {boxesIn(layout, cellsIn(area)).map((box) => (
        <TaskBox key={box.id} elementId={`printed-${box.id}`} box={box} onPress={() => {}} />
      ))}
    </>
  );
}
