import { type CSSProperties, useMemo } from 'react';
import { cardColumns, cardFigures } from '../../core/reports/widgets/figure-rows';
import './figures.css';
import type { WidgetProps } from './widget-props';

/** Figures side by side, each over its name. */
export function FigureCardsWidget({ widget, schedule }: WidgetProps) {
  const figures = useMemo(() => cardFigures(schedule, widget), [schedule, widget]);
  if (figures.length === 0) return <p className="muted">Add figures in the widget settings.</p>;
  // A tone adds a mark.
  const characters = figures.reduce((most, { text, tone }) => Math.max(most, text.length + (tone ? 1 : 0)), 4);
  return (
    <div className="figure-cards">
      <dl style={{ '--columns': cardColumns(widget), '--characters': characters } as CSSProperties}>
        {figures.map(({ label, text, tone, hint }, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: cards have no names of their own and hold no state
          <div key={place} title={hint}>
            <dd className={tone}>{text}</dd>
            <dt>{label}</dt>
          </div>
        ))}
      </dl>
    </div>
  );
}
