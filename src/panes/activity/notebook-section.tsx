/*
 * Draws a field for the general notes of one activity and one more for each topic that the
 * schedule lists. The topics belong to the project and the texts to the activity, so a new topic
 * appears beside every activity. Typing goes through updateActivity, while adding a topic changes
 * the project through commitSchedule.
 */
import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { textOf, withText } from '../../basics/keyed-texts';
import { commitSchedule } from '../../commands/commit-schedule';
import { askForName } from '../../commands/questions';
import { projectStore } from '../../state/project-store';
import { useWords } from '../../state/terms';
import { Field } from '../../ui/controls/fields';
import { ToolButton } from '../../ui/controls/tool-button';
import type { SectionProps } from './section';

/** What is noted of an activity, in general and under the topics of the project. */
export function NotebookSection({ schedule: { notebookTopics = [] }, activity }: SectionProps) {
  const { id, notes = '', notebook } = activity;
  const section = useRef<HTMLElement>(null);
  const words = useWords();
  const { updateActivity } = projectStore.getState();
  const addTopic = async () => {
    const topic = await askForName(
      `New notebook topic (for every ${words.activity}), e.g. Delay Reason, Scope, Site Instructions:`,
    );
    // The comparison is exact, so "Scope" and "scope" are two topics. A repeated topic must not
    // get in, because the topic is also the React key of its field.
    if (!topic || notebookTopics.includes(topic)) return;
    // React has to draw the new field before the query below runs; otherwise the focus would go to
    // the field that was last until now.
    flushSync(() =>
      commitSchedule(
        (project) => ({ ...project, notebookTopics: [...(project.notebookTopics ?? []), topic] }),
        'Add notebook topic',
      ),
    );
    // New topics are appended, so the last field is the new one.
    section.current?.querySelector<HTMLElement>('.field:last-of-type textarea')?.focus();
  };
  return (
    <section ref={section} className="details-notebook">
      <div className="inline">
        <h3>Notebook</h3>
        <ToolButton label="Add notebook topic" onClick={() => void addTopic()} />
      </div>
      <Field label="General notes">
        <textarea
          rows={4}
          placeholder={`General notes for this ${words.activity}: assumptions, delays, instructions…`}
          value={notes}
          onChange={({ target }) => updateActivity(id, { notes: target.value || undefined })}
        />
      </Field>
      {notebookTopics.map((topic) => (
        <Field key={topic} label={topic}>
          <textarea
            rows={3}
            value={textOf(notebook, topic)}
            onChange={({ target }) =>
              updateActivity(id, { notebook: withText(notebook, topic, target.value) }, `Edit ${topic}`)
            }
          />
        </Field>
      ))}
    </section>
  );
}
