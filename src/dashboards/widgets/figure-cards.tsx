import { type CSSProperties, useRef } from 'react';
import { type FigureCardsContent, figureCardsContent } from '../../core/reports/widgets/figures/figure-cards';
import { textMeasure, widthForTexts } from '../../ui/text-width';
import { useSize } from '../../ui/use-size';
import { evenColumns } from './even-columns';
import './figures.css';
import type { WidgetProps } from './widget-props';

/** Figures side by side, each over its name. */
export function FigureCardsWidget({ widget, schedule }: WidgetProps) {
  const { missing, ...content } = figureCardsContent(schedule, widget);
  if (missing) return <p className="muted">{missing}</p>;
  return <FigureCards {...content} scale={widget.style?.fontScale ?? 1} />;
}

function FigureCards({ figures, columns: wanted, scale }: FigureCardsContent & { scale: number }) {
  const place = useRef<HTMLDivElement>(null);
  const { width } = useSize(place, { width: 960, height: 0 });
  // A tone adds a mark.
  const characters = longest(figures.map(({ text, tone }) => text.length + (tone ? 1 : 0)));
  const words = figures.flatMap(({ label }) => label.split(/[\s/]+/));
  const word = labelSize * scale * widthForTexts(words, textMeasure('.dash-canvas'));
  // Where neither words nor values would be whole, fewer stand side by side.
  const most = Math.floor(width / (Math.max(word, characters * digitWidth) + cardEdge));
  const columns = most < wanted ? evenColumns(figures.length, most) : wanted;
  return (
    <div ref={place} className="figure-cards">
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

/** Of names beside other texts, as in the style sheet. */
const labelSize = 0.88;
/** In pixels: about that of a letter in the smallest value, and what lies between two names or values. */
const digitWidth = 7.4;
const cardEdge = 10;

function longest(lengths: readonly number[]): number {
  return lengths.reduce((most, length) => Math.max(most, length), 4);
}
