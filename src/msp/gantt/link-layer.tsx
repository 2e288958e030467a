import type { Area } from '../../panes/gantt/link-routes';
import './link-layer.css';
import type { LinePaths } from './line-pen';

interface LinkLayerProps {
  /** Gives the lines their colour, and those with the class `critical` another one. */
  className: string;
  area: Area;
  links: Record<'plain' | 'critical', LinePaths>;
}

/** Lines of links in a layer that covers only what is drawn: a whole drawing may be millions of pixels long. */
export function LinkLayer({ className, area, links: { plain, critical } }: LinkLayerProps) {
  return (
    <svg className={`link-layer ${className}`} style={area} aria-hidden>
      <path className="lines" d={plain.lines} />
      <path className="arrowheads" d={plain.arrowheads} />
      <path className="critical lines" d={critical.lines} />
      <path className="critical arrowheads" d={critical.arrowheads} />
    </svg>
  );
}
