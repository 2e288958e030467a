/*
 * Gathers the specs of the calculators in one record, from which a widget can be looked up by its
 * calculator id.
 */
import type { CalculatorId } from '../content/records';
import { eot } from './delay/eot';
import { tia } from './delay/tia';
import { windows } from './delay/windows';
import type { WidgetSpec } from './kit/widget';
import { cal } from './logic/cal';
import { cpm } from './logic/cpm';
import { rel } from './logic/rel';
import { wbs } from './logic/wbs';
import { dollar } from './progress/dollar';
import { hist } from './progress/hist';
import { pct } from './progress/pct';
import { scurve } from './progress/scurve';
import { crash } from './risk/crash';
import { dcma } from './risk/dcma';
import { pert } from './risk/pert';
import { es } from './value/es';
import { evm } from './value/evm';

/**
 * The Record type makes compilation fail when an id has no entry or an entry has no id. The
 * shorthand keys tie each import name to its id.
 */
export const WIDGETS: Record<CalculatorId, WidgetSpec> = {
  wbs,
  rel,
  cpm,
  cal,
  hist,
  pct,
  scurve,
  dollar,
  evm,
  es,
  dcma,
  pert,
  crash,
  tia,
  windows,
  eot,
};
