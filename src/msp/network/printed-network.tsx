import type { ReactNode } from 'react';
import { clamp } from '../../basics/numbers';
import type { NetworkLayout } from '../../core/layouts/network';
import type { Schedule } from '../../core/schedule/schedule';
import type { Area } from '../../panes/gantt/link-routes';
import type { SheetRoom } from '../../panes/printing/sheet-plan';
import { boxesIn, cellsIn, columnPitch, drawingSize, rowPitch } from './diagram-geometry';
import { LinkLines } from './link-lines';
import { TaskBox } from './task-box';

interface ShownNetwork {
  schedule: Schedule;
  layout: NetworkLayout;
}

/** In smaller print, the texts of a box could not be read. */
const smallestPrint = 0.6;
/** Below a row, for the lines that run there. */
const roomBelow = 10;

/** All of a network diagram: on one page if it can be read there, else on as many as have boxes, none of which is cut. */
export function networkPages(network: ShownNetwork, room: SheetRoom): ReactNode[] {
  const { layout } = network;
  const whole = drawingSize(layout);
  const print = clamp(Math.min(room.width / whole.width, room.height / whole.height), smallestPrint, 1);
  const colsPerPage = Math.floor(room.width / print / columnPitch);
  const rowsPerPage = Math.floor((room.height / print - roomBelow) / rowPitch);
  const pagesAcross = Math.ceil(layout.cols / colsPerPage);
  const pageOf = ({ col, row }: { col: number; row: number }) =>
    Math.floor(row / rowsPerPage) * pagesAcross + Math.floor(col / colsPerPage);
  const pages = [...new Set([...layout.boxes.values()].map(pageOf))].sort((one, other) => one - other);
  const size = { width: colsPerPage * columnPitch, height: rowsPerPage * rowPitch + roomBelow };
  return pages.map((page) => {
    const left = (page % pagesAcross) * size.width;
    const top = Math.floor(page / pagesAcross) * rowsPerPage * rowPitch;
    return <NetworkPart key={page} network={network} area={{ left, top, ...size }} print={print} />;
  });
}

interface NetworkPartProps {
  network: ShownNetwork;
  area: Area;
  /** By how much it is drawn smaller than on the screen. */
  print: number;
}

function NetworkPart({ network: { schedule, layout }, area, print }: NetworkPartProps) {
  const { left, top, width, height } = area;
  return (
    <div className="msp-network-drawing" style={{ width, height, scale: print }}>
      <div style={{ position: 'absolute', left: -left, top: -top }}>
        <LinkLines schedule={schedule} layout={layout} area={area} />
        {boxesIn(layout, cellsIn(area)).map((box) => (
          <TaskBox key={box.id} elementId={`printed-${box.id}`} box={box} onPress={() => {}} />
        ))}
      </div>
    </div>
  );
}
