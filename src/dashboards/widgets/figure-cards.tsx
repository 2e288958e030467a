import type { CSSProperties } from 'react';
import { figureCardsContent } from '../../core/reports/widgets/figures/figure-cards';
import './figures.css';
import type { WidgetProps } from './widget-props';

/** Figures side by side, each over its name. */
export function FigureCardsWidget({ widget, schedule }: WidgetProps) {
  const { missing, figures, columns } = figureCardsContent(schedule, widget);
  if (missing) return <p className="muted">{missing}</p>;
  // A tone adds a mark.
  const characters = figures.reduce((most, { text, tone }) => Math.max(most, text.length + (tone ? 1 : 0)), 4);
  return (
    <div className="figure-cards">
      <dl style={{ '--columns': columns, '--characters': characters } as CSSProperties}>
        {figures.map(({ label, rule, text, tone, hint }, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: cards have no names of their own and hold no state
          <div key={place} title={hint}>
            <dd className={tone}>{text}</dd>
            <dt>
              {label} {rule && <small>{rule}</small>}
            </dt>
          </div>
        ))}
      </dl>
    </div>
  );
}
