/*
 * Stacks the messages over a dashboard: running work first, then what went wrong or is worth
 * knowing. Lines of progress come and go with the stores and cannot be dismissed. The others are
 * buttons, and a click clears the part of the reports store that they came from.
 */
import { CircleAlert, CircleCheck, Info, LoaderCircle } from 'lucide-react';
import { projectStore } from '../../state/project-store';
import { type Message, reportsStore, sayInReports } from '../state/reports-store';

/** What is being done, what could not be saved, and the last thing that there was to say, until it is clicked away. */
export function MessageLine() {
  const { exporting, unsaved, copies, message } = reportsStore.useValue((state) => state);
  // The status counts only while the project store is busy; a status left over from finished work
  // gives null and no line.
  const projectWork = projectStore.useValue(({ busy, status }) => (busy ? status : null));
  return (
    <>
      {exporting && <Progress text={exporting} />}
      {projectWork && <Progress text={projectWork} />}
      {unsaved && (
        <Dismissible text={unsaved.text} tone="failed" onDismiss={() => reportsStore.setState({ unsaved: null })} />
      )}
      {copies.map((text) => (
        <Dismissible key={text} text={text} tone="neutral" onDismiss={() => dismissCopy(text)} />
      ))}
      {message && <Dismissible {...message} onDismiss={() => sayInReports('')} />}
    </>
  );
}

/**
 * The text is what identifies a line, here and as its React key, so dismissing one removes every
 * copy with the same text.
 */
function dismissCopy(text: string): void {
  reportsStore.setState(({ copies }) => ({ copies: copies.filter((one) => one !== text) }));
}

function Progress({ text }: { text: string }) {
  return (
    <p className="reports-message" role="status">
      <LoaderCircle className="turning" size={15} aria-hidden />
      {text}
    </p>
  );
}

const icons = { done: CircleCheck, failed: CircleAlert, neutral: Info };

function Dismissible({ text, tone, onDismiss }: Message & { onDismiss: () => void }) {
  const Icon = icons[tone];
  // The role sits on a wrapper, since on the button itself it would replace the role of a button.
  // A failure is an alert, which screen readers announce at once; other tones wait as a status.
  return (
    <div role={tone === 'failed' ? 'alert' : 'status'}>
      <button type="button" className={`reports-message ${tone}`} title="Dismiss" onClick={onDismiss}>
        <Icon size={15} aria-hidden />
        <span>{text}</span>
      </button>
    </div>
  );
}
