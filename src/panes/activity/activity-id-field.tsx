import { useRef } from 'react';
import type { Activity } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { useTerms } from '../../state/terms';
import { Field, useDraft } from '../../ui/controls/fields';

/**
 * The Activity ID, taken as it is typed. One that is empty or belongs to another activity stays in the field, marked,
 * and the activity keeps the ID that it had before the typing, not what was typed on the way.
 */
export function ActivityIdField({ schedule, activity }: { schedule: Schedule; activity: Activity }) {
  const terms = useTerms();
  const [draft, setDraft] = useDraft(activity.code);
  const before = useRef(activity.code);
  const typed = draft?.trim() ?? activity.code;
  const refusal = typed === activity.code ? null : typed === '' ? 'Required' : 'Already used';
  const take = (text: string) => {
    if (draft === null) before.current = activity.code;
    const code = text.trim();
    const isFree = code !== '' && !schedule.activities.some((other) => other.code === code && other !== activity);
    setDraft(text);
    projectStore.getState().updateActivity(activity.id, { code: isFree ? code : before.current });
  };
  return (
    <Field label={terms.activityId} className="details-id">
      <input
        value={draft ?? activity.code}
        aria-invalid={refusal !== null}
        spellCheck={false}
        onChange={({ target }) => take(target.value)}
        onKeyDown={({ key }) => key === 'Escape' && setDraft(null)}
        onBlur={() => refusal === null && setDraft(null)}
      />
      {refusal && (
        <small className="bad" role="alert">
          {refusal}
        </small>
      )}
    </Field>
  );
}
