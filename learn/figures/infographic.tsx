/*
 * Turns the id of a figure into its drawing. The id is looked up in one table of components, and
 * the component found is rendered inside an error boundary whose fallback is nothing, so that a
 * failing figure does not take the text around it along. Figures get no props from here: what they
 * show has to come from their own modules.
 */
import type { FunctionComponent } from 'react';
import { ErrorBoundary } from '../../src/ui/error-boundary';
import type { FigureId } from '../content/records';
import { Baseline } from './building/baseline';
import { DataDate } from './building/data-date';
import { RetainedLogic } from './building/retained-logic';
import { SCurve } from './building/s-curve';
import { ScheduleLevels } from './building/schedule-levels';
import { TwoGaps } from './building/two-gaps';
import { TwoResources } from './building/two-resources';
import { Weightage } from './building/weightage';
import { ClaimFactors } from './claims/claim-factors';
import { Concurrency } from './claims/concurrency';
import { DelayMethods } from './claims/delay-methods';
import { DelayWindows } from './claims/delay-windows';
import { DisruptionMethods } from './claims/disruption-methods';
import { Entitlement } from './claims/entitlement';
import { FidicBooks } from './claims/fidic-books';
import { ConvergingSpi } from './controlling/converging-spi';
import { DcmaTests } from './controlling/dcma-tests';
import { EarnedScheduleGap } from './controlling/earned-schedule-gap';
import { MonteCarlo } from './controlling/monte-carlo';
import { Quadrants } from './controlling/quadrants';
import { RecoveryPlans } from './controlling/recovery-plans';
import { ThreeQuantities } from './controlling/three-quantities';
import { CalendarDay } from './foundations/calendar-day';
import { Effort } from './foundations/effort';
import { FloatChain } from './foundations/float-chain';
import { Lifecycle } from './foundations/lifecycle';
import { RelationshipTypes } from './foundations/relationship-types';
import { WbsTree } from './foundations/wbs-tree';

/**
 * Typed as a full Record, so the type check fails when an id in FigureId has no entry here or an
 * entry has no such id. A new figure therefore needs its id in the content types, its import and
 * its line in this table. Keys need not resemble the component names: `evm3` stands for
 * ThreeQuantities.
 */
const IG: Record<FigureId, FunctionComponent> = {
  lifecycle: Lifecycle,
  wbstree: WbsTree,
  effort: Effort,
  rel4: RelationshipTypes,
  floatchain: FloatChain,
  calday: CalendarDay,
  levels: ScheduleLevels,
  baseline: Baseline,
  tworesource: TwoResources,
  weightage: Weightage,
  datadate: DataDate,
  retained: RetainedLogic,
  scurve: SCurve,
  twogaps: TwoGaps,
  evm3: ThreeQuantities,
  evmquad: Quadrants,
  spiconverge: ConvergingSpi,
  esgap: EarnedScheduleGap,
  dcma: DcmaTests,
  montecarlo: MonteCarlo,
  recovery: RecoveryPlans,
  fidic: FidicBooks,
  delaymatrix: DelayMethods,
  windows: DelayWindows,
  entitlement: Entitlement,
  concurrency: Concurrency,
  disruption: DisruptionMethods,
  claim10: ClaimFactors,
};

/** The figure of an id. One that cannot be drawn leaves no gap in its lesson. */
export function Infographic({ id }: { id: FigureId }) {
  // The capital letter is needed, since JSX takes a lower-case name for an HTML element. The
  // component is rendered as a child of the boundary and not called here as a function, because an
  // error thrown by a direct call would arise outside the boundary.
  const Drawing = IG[id];
  return (
    <ErrorBoundary failure={() => null}>
      <Drawing />
    </ErrorBoundary>
  );
}
