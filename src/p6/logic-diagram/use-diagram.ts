import { useMemo, useState } from 'react';
import { dayMs } from '../../basics/time';
import {
  type DiagramOptions,
  hasSameDiagram,
  type LogicDiagram,
  layoutLogicDiagram,
} from '../../core/layouts/logic-diagram';
import type { Schedule } from '../../core/schedule/schedule';
import { useDiagramFilter } from '../../state/table-rows';
import { widthOfText } from './diagram-scale';

/** What the toolbar above a diagram decides. */
export interface DiagramView {
  pxPerDay: number;
  groupByWbs: boolean;
  showLinks: boolean;
  criticalOnly: boolean;
}

/** Between two bars of a row, in pixels. */
const gap = 24;
/** Half of a milestone that comes next, and what stays free between two labels. */
const beforeNextLabel = 9;

/** What the bars of a row leave each other at some scale: a gap, and room for their Activity IDs. */
export function roomForBars(pxPerDay: number): Pick<DiagramOptions, 'gapMs' | 'leastMs'> {
  const timeOf = (pixels: number) => (pixels / pxPerDay) * dayMs;
  return { gapMs: timeOf(gap), leastMs: ({ code }) => timeOf(widthOfText(code) + beforeNextLabel - gap) };
}

/**
 * The diagram of the activities that the filters let pass. It is laid out anew only when an edit, the filters or the
 * view give it other bars, links or groups. `matching` is there while the layout dims activities instead of hiding them.
 */
export function useDiagram(
  schedule: Schedule,
  { groupByWbs, criticalOnly, pxPerDay }: DiagramView,
): { diagram: LogicDiagram; matching: ReadonlySet<string> | null } {
  const [laidOut, setLaidOut] = useState(schedule);
  if (laidOut !== schedule && !hasSameDiagram(laidOut, schedule)) setLaidOut(schedule);

  const { only: filter, bright } = useDiagramFilter();
  const diagram = useMemo(() => {
    const isShown = (id: string) => filter?.has(id) ?? true;
    const critical = criticalOnly && laidOut.activities.filter((activity) => activity.critical && isShown(activity.id));
    const only = critical ? new Set(critical.map(({ id }) => id)) : filter;
    return layoutLogicDiagram(laidOut, { groupByWbs, only, ...roomForBars(pxPerDay) });
  }, [laidOut, groupByWbs, criticalOnly, pxPerDay, filter]);
  return { diagram, matching: bright };
}
