import { dateIn } from '../../basics/dates';
import { plainNumber } from '../../basics/numbers';
import { type Time, timeToDateInput } from '../../basics/time';
import type { UdfDefinition } from './schedule';
import { parseFigure } from './typed-text';

/* What user fields hold. Activities keep texts under their names; the type of a field says how these are read. */

/** The types whose fields hold figures: numbers, or days as times. */
export type FigureType = Extract<UdfDefinition['type'], 'number' | 'cost' | 'date'>;

export function holdsFigures(type: UdfDefinition['type']): type is FigureType {
  return type === 'number' || type === 'cost' || type === 'date';
}

/** The figure that a kept text stands for, in whatever form it was typed; null for a text that is none. */
export function keptFigure(type: FigureType, text: string): number | null {
  if (text.trim() === '') return null;
  if (type === 'date') return keptDay(text);
  return plainNumber(text) ?? parseFigure(text, type === 'cost');
}

/** A project has few different days, but asks for them by the thousand: reading each text anew would be felt. */
const daysRead = new Map<string, Time | null>();
const mostDays = 10_000;

function keptDay(text: string): Time | null {
  const known = daysRead.get(text);
  if (known !== undefined) return known;
  if (daysRead.size === mostDays) daysRead.clear();
  const day = dateIn(text)?.day ?? null;
  daysRead.set(text, day);
  return day;
}

/** The text that is kept for a figure, with the same meaning whatever the preferences say; null for one beyond all reading. */
export function figureText(type: FigureType, figure: number): string | null {
  const text = type === 'date' ? timeToDateInput(figure) : String(figure);
  return keptFigure(type, text) === null ? null : text;
}
