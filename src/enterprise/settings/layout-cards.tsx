/*
 * Lays out one selectable card per entry of layoutChoices, with its title and blurb from
 * layoutModes and a drawing from LayoutSketch. It keeps no state: the caller passes the chosen
 * layout in and must pass a new one after onChoose, or the mark stays where it was.
 */
import { layoutChoices } from '../../panes/layout-switch';
import type { LayoutMode } from '../../state/app-config';
import { layoutModes } from '../../state/terms';
import { LayoutSketch } from './layout-sketch';
import { Card } from './pieces';

interface LayoutCardsProps {
  chosen: LayoutMode;
  onChoose: (mode: LayoutMode) => void;
  /** Each also lists what its layout has. */
  withPoints?: boolean;
}

/** A card for each layout, one of them chosen. */
export function LayoutCards({ chosen, onChoose, withPoints }: LayoutCardsProps) {
  return (
    <div className="cards">
      {layoutChoices.map(({ id }) => (
        <Card
          key={id}
          title={layoutModes[id].title}
          picture={<LayoutSketch mode={id} />}
          isChosen={id === chosen}
          onChoose={() => onChoose(id)}
        >
          <span className="muted">{layoutModes[id].blurb}</span>
          {withPoints && (
            <ul>
              {layoutModes[id].points.map((point) => (
                <li key={point}>{point}</li>
              ))}
            </ul>
          )}
        </Card>
      ))}
    </div>
  );
}
