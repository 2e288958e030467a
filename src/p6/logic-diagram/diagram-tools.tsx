/*
 * Draws the controls above a diagram and keeps no state of its own. They show the values of the
 * view they are given, and each change goes out as a partial view with just the setting that was
 * touched; the caller merges it and passes the new view back in. The counts at the end come from
 * the laid-out diagram, so they cover what the filters let pass, not the whole project.
 */
import { counted } from '../../basics/texts';
import { formatNumber } from '../../core/fields/display';
import type { LogicDiagram } from '../../core/layouts/logic-diagram';
import { CheckBox, Select } from '../../ui/controls/choices';
import { diagramZooms } from './diagram-scale';
import type { DiagramView } from './use-diagram';

interface DiagramToolsProps {
  view: DiagramView;
  diagram: LogicDiagram;
  onChange: (change: Partial<DiagramView>) => void;
}

/** The bar above a diagram: what it shows, and how much that is. */
export function DiagramTools({ view, diagram, onChange }: DiagramToolsProps) {
  const { pxPerDay, groupByWbs, showLinks, criticalOnly } = view;
  // `rows` is a number already, while bars and links are lists to be counted.
  const { bars, rows, links } = diagram;
  return (
    <div className="p6l-tools">
      <span className="muted">Timescaled Logic Diagram</span>
      <CheckBox label="Group by WBS" checked={groupByWbs} onChange={(checked) => onChange({ groupByWbs: checked })} />
      <CheckBox label="Relationships" checked={showLinks} onChange={(checked) => onChange({ showLinks: checked })} />
      <CheckBox
        label="Critical only"
        checked={criticalOnly}
        onChange={(checked) => onChange({ criticalOnly: checked })}
      />
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the control is the select */}
      <label className="choice">
        Zoom
        <Select value={pxPerDay} options={diagramZooms} onChange={(chosen) => onChange({ pxPerDay: chosen })} />
      </label>
      <div className="spacer" />
      <span className="muted p6l-count">
        {counted(formatNumber(bars.length), 'activity')} on {counted(formatNumber(rows), 'row')} ·{' '}
        {counted(formatNumber(links.length), 'relationship')}
      </span>
    </div>
  );
}
