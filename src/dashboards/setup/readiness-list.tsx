import type { ReadinessCheck } from '../../core/reports/setup/readiness';
import { useShownLayout } from '../../state/config-store';
import { fixOf } from './readiness-fixes';
import './readiness-list.css';

interface ReadinessListProps {
  checks: readonly ReadinessCheck[];
  /** Says of each whether it is required or only recommended. */
  withLevels?: boolean;
  id?: string;
}

/** What a project has and lacks for its dashboards, and what to do about it. */
export function ReadinessList({ checks, withLevels, id }: ReadinessListProps) {
  const layout = useShownLayout();
  return (
    <ul id={id} className="readiness-list">
      {checks.map(({ id, label, ok, level, detail }) => (
        <li key={id} data-state={ok ? 'ok' : level === 'required' ? 'bad' : 'warn'}>
          <b>
            <span className="mark">{ok ? '✓' : level === 'required' ? '✕' : '!'}</span> {label}
          </b>{' '}
          {withLevels && <span className="muted">({level}) </span>}
          {detail}
          {!ok && <p className="muted">{fixOf(id, layout)}</p>}
        </li>
      ))}
    </ul>
  );
}
