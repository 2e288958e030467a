/*
 * Wraps a figure in a button that opens a dialog with the activities behind it. The button comes
 * only where useLeadingOn allows it and the metric can be drilled into; otherwise the figure is
 * drawn just as it was passed. Whether the dialog is open is state of the wrapper, and the list is
 * worked out only while it is open.
 */
import { type ReactNode, useState } from 'react';
import { createPortal } from 'react-dom';
import { isDrillable } from '../../core/reports/lists/metric-activities';
import type { Widget } from '../../core/reports/widget';
import { drillDownContent } from '../../core/reports/widgets/tables/drill-down';
import type { Schedule } from '../../core/schedule/schedule';
import { TitledDialog } from '../../ui/dialogs/titled-dialog';
import { ActivitiesTable } from '../tables/activities-table';
import { useLeadingOn } from '../tables/leading-on';
import './drill-down.css';

interface DrillDownProps {
  widget: Pick<Widget, 'metric' | 'days'>;
  schedule: Schedule;
  /** The figure. */
  children: ReactNode;
}

/** A figure that leads to the activities behind it, where there is a list of them. */
export function DrillDown({ widget, schedule, children }: DrillDownProps) {
  const [isOpen, setOpen] = useState(false);
  const leadsOn = useLeadingOn();
  // Stands after both hooks, since React needs the same hooks in the same order on each render.
  if (!leadsOn || !isDrillable(widget.metric)) return children;
  return (
    <>
      <button
        type="button"
        className="drill-down"
        title="Show the activities behind this figure"
        onClick={() => setOpen(true)}
      >
        {children}
      </button>
      {isOpen && <ActivitiesBehind widget={widget} schedule={schedule} onClose={() => setOpen(false)} />}
    </>
  );
}

type PanelProps = Omit<DrillDownProps, 'children'> & { onClose: () => void };

function ActivitiesBehind({ widget, schedule, onClose }: PanelProps) {
  const details = drillDownContent(schedule, widget);
  // Nothing is drawn without details, but the wrapper stays open, so the dialog appears once a
  // later render yields some.
  if (!details) return null;
  const { title, subtitle, table } = details;
  // Outside the card, which has the colours of the page.
  return createPortal(
    <TitledDialog title={title} subtitle={subtitle} width={940} onClose={onClose}>
      <div className="behind-figure" data-dialog-body>
        <ActivitiesTable label={title} schedule={schedule} table={table} />
      </div>
    </TitledDialog>,
    document.body,
  );
}
