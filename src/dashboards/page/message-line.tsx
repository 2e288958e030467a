import { CircleAlert, CircleCheck, LoaderCircle } from 'lucide-react';
import { classNames } from '../../ui/class-names';
import { reportsStore, sayInReports } from '../state/reports-store';

/** What is being written, and the last thing that the reports had to say, until it is clicked away. */
export function MessageLine() {
  const exporting = reportsStore.useValue((state) => state.exporting);
  return (
    <>
      {exporting && (
        <p className="reports-message" role="status">
          <LoaderCircle className="spin" size={15} aria-hidden />
          {exporting}
        </p>
      )}
      <Message />
    </>
  );
}

function Message() {
  const message = reportsStore.useValue((state) => state.message);
  if (!message) return null;
  const { text, failed } = message;
  const Icon = failed ? CircleAlert : CircleCheck;
  return (
    <div role={failed ? 'alert' : 'status'}>
      <button
        type="button"
        className={classNames('reports-message', failed ? 'failed' : 'done')}
        title="Dismiss"
        onClick={() => sayInReports('')}
      >
        <Icon size={15} aria-hidden />
        <span>{text}</span>
      </button>
    </div>
  );
}
