/*
 * Shows the outcome of a connection test as a list of steps and offers the same content as plain
 * text for the clipboard. The caller must mount it afresh for each test, as P6ConnectionsTab does
 * by clearing the old report first: scrolling into view happens on mount alone, and "Copied" would
 * otherwise stay from the report before.
 */
import { useEffect, useRef, useState } from 'react';
import type { ConnectionCheck } from '../../../interchange/team/connections';
import { writeClipboardText } from '../../../platform/clipboard';
import { classNames } from '../../../ui/class-names';

const checkStepIcons = { ok: '✓', warn: '!', fail: '✕', skip: '–' };

interface ConnectionCheckReportProps {
  /** The connection's. */
  name: string;
  check: ConnectionCheck;
}

/** What a test of a connection has found, step by step. */
export function ConnectionCheckReport({ name, check }: ConnectionCheckReportProps) {
  const [isCopied, setCopied] = useState(false);
  const box = useRef<HTMLElement>(null);
  // Under a long form it would appear unseen.
  useEffect(() => void box.current?.scrollIntoView({ block: 'nearest' }), []);
  // The label changes only after the clipboard write has reported success.
  const copy = async () => {
    if (await writeClipboardText(reportText(name, check))) setCopied(true);
  };
  return (
    <section ref={box} className={classNames('check-report', !check.ok && 'failed')} aria-label="Connection check">
      <header>
        <span>
          <b role="status">{check.ok ? 'Connection works' : 'Connection failed'}</b> · {name}
        </span>
        <button type="button" className="link" onClick={copy}>
          {isCopied ? 'Copied' : 'Copy report for IT'}
        </button>
      </header>
      <ol>
        {check.steps.map(({ id, status, label, detail, hint }) => (
          <li key={id} className={status}>
            <span role="img" aria-label={status}>
              {checkStepIcons[status]}
            </span>
            <div>
              <b>{label}</b> <span className="muted">{detail}</span>
              {hint && <p>{hint}</p>}
            </div>
          </li>
        ))}
      </ol>
    </section>
  );
}

/**
 * Writes one line per step, with a hint on an indented line below it. A failed step "Host" with
 * the detail "refused" becomes "[FAIL] Host: refused".
 */
function reportText(name: string, { summary, steps }: ConnectionCheck): string {
  return [
    `Vantrel 4D connection check: ${name}`,
    `Result: ${summary}`,
    '',
    ...steps.map(({ status, label, detail, hint }) => {
      const line = `[${status.toUpperCase()}] ${label}: ${detail}`;
      return hint ? `${line}\n       → ${hint}` : line;
    }),
  ].join('\n');
}
