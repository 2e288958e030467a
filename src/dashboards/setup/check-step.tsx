/*
 * Shows a verdict on the chosen project and below it the list of checks with their levels. Both
 * the checks and the verdict are worked out by the caller.
 */
import type { ReadinessCheck } from '../../core/reports/setup/readiness';
import { type LoadedSchedule, NoSchedule } from './project-step';
import { ReadinessList } from './readiness-list';

interface CheckStepProps {
  schedule: LoadedSchedule;
  checks: readonly ReadinessCheck[];
  isReady: boolean;
}

export function CheckStep({ schedule, checks, isReady }: CheckStepProps) {
  // Catches null and undefined alike, which NoSchedule then tells apart. Below this line the list
  // can count on a schedule.
  if (!schedule) return <NoSchedule schedule={schedule} />;
  return (
    <>
      {isReady ? (
        <p className="good">
          All required prerequisites are met
          {checks.some(({ id, ok }) => id === 'baseline' && ok) ? ': baseline KPIs will be meaningful.' : '.'}
        </p>
      ) : (
        <p className="bad">
          Some prerequisites are missing. Baseline widgets will show “Needs a baseline” until they are fixed.
        </p>
      )}
      <ReadinessList checks={checks} project={schedule} withLevels />
    </>
  );
}
