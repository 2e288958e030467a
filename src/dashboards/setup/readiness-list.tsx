import type { ReadinessCheck } from '../../core/reports/setup/readiness';
import type { Schedule } from '../../core/schedule/schedule';
import { useShownLayout } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { fixOf } from './readiness-fixes';
import './readiness-list.css';

interface ReadinessListProps {
  checks: readonly ReadinessCheck[];
  project: Schedule;
  /** Says of each whether it is required or only recommended. */
  withLevels?: boolean;
  id?: string;
}

/** What a project has and lacks for its dashboards, and what to do about it. */
export function ReadinessList({ checks, project, withLevels, id }: ReadinessListProps) {
  return (
    <ul id={id} className="readiness-list">
      {checks.map(({ id, label, ok, level, detail }) => (
        <li key={id} data-state={ok ? 'ok' : level === 'required' ? 'bad' : 'warn'}>
          <b>
            <span className="mark">{ok ? '✓' : level === 'required' ? '✕' : '!'}</span> {label}
          </b>{' '}
          {withLevels && <span className="muted">({level}) </span>}
          {detail}
          {!ok && (
            <p className="muted">
              <Advice check={id} project={project} />
            </p>
          )}
        </li>
      ))}
    </ul>
  );
}

/** What to do about a check that fails. Only the open project can be mended from here. */
export function Advice({ check, project }: { check: string; project: Schedule }) {
  const isOpen = projectStore.useValue(({ schedule }) => schedule === project);
  const [place, rest, open] = fixOf(check, useShownLayout());
  return (
    <>
      {open && isOpen ? (
        <button type="button" className="link" onClick={open}>
          {place}
        </button>
      ) : (
        place
      )}
      {rest}
    </>
  );
}
