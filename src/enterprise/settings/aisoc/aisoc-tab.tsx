/*
 * Lets an administrator set up and watch the forwarding of audit events from the server. The
 * settings on the screen are one state shared by the form and a timer: typing changes the fields,
 * while the timer replaces just the delivery status. Saving and sending waiting events read the
 * settings back from the server afterwards. A failed refresh and the outcome of a command share
 * one message line, where the failed refresh goes first until a command starts or a refresh
 * succeeds.
 */
import { useEffect, useState } from 'react';
import { formatLocalDateTime } from '../../../basics/dates';
import { messageOf } from '../../../basics/errors';
import { counted } from '../../../basics/texts';
import { webPageAt } from '../../../basics/web-address';
import type { AisocSettings } from '../../../interchange/team/administration';
import { configStore } from '../../../state/config-store';
import { type Administration, administeredServer } from '../../../storage/administration';
import { CheckBox, type Choice, Select } from '../../../ui/controls/choices';
import { Field, TextInput } from '../../../ui/controls/fields';
import { type Action, ActionMessage, useAction } from '../../../ui/use-action';
import { Section } from '../pieces';
import { SecretField } from '../secret-field';
import { submitting } from '../server-form';
import { HowToConnect } from './how-to-connect';
import './aisoc.css';

/** Hands the server's audit log on to the company's security operations center. */
export function AisocTab() {
  const server = configStore.useValue(({ backend }) => administeredServer(backend));
  // Without an administered server there is nothing to show. The key starts the form anew for
  // another server, so fields typed for one are never saved to the other.
  return server && <Forwarding key={server.place} server={server} />;
}

const kindsOfEvents: readonly Choice<AisocSettings['forward']>[] = [
  ['security', 'Security events: sign-ins, users, approvals, P6, settings, audit log'],
  ['all', 'Everything in the audit log, including project and report changes'],
];

function Forwarding({ server }: { server: Administration }) {
  const { settings, setSettings, failure, setFailure } = useAisocSettings(server);
  const latest = useAction();
  // Wraps the action so that each command first clears the failure of the last refresh. That
  // failure is shown in place of the action's message and would otherwise hide what the command
  // came to.
  const action: Action = {
    ...latest,
    run: (work) => {
      setFailure('');
      return latest.run(work);
    },
  };
  // Until the first answer there are no fields to edit. If that read fails, its message stands
  // here while the timer keeps trying, and the form appears with the first answer that succeeds.
  if (!settings) return <ActionMessage action={{ message: failure || 'Loading…', failed: failure !== '' }} />;

  const change = (fields: Partial<AisocSettings>) => setSettings({ ...settings, ...fields });
  // The status is the server's report on the delivery and no setting, so it is split off and not
  // sent back with the record.
  const { status, ...record } = settings;
  const save = async () => {
    await server.setAisoc(record);
    // Read back, so that the form shows what the server now holds and the status that goes with
    // it.
    setSettings(await server.getAisoc());
    return 'Saved.';
  };
  // Tests the fields as they stand on the screen, so an address or token can be tried before it is
  // saved.
  const test = () => action.run(async () => (await server.testAisoc(record)).message);
  const flush = () =>
    action.run(async () => {
      const { queued, lastError } = await server.flushAisoc();
      // Comes before the check for an error, so the delivery line is up to date even when sending
      // has failed.
      setSettings(await server.getAisoc());
      // An attempt that reaches the server but not AiSOC comes back as an ordinary answer with
      // lastError set; throwing turns it into a failed action.
      if (lastError) throw new Error(`Still failing: ${lastError}`);
      return `Sent. ${queued} waiting.`;
    });

  // The test needs an ingest address but not that sending is on. The button for waiting events
  // appears when the last status read counts at least one in the queue.
  return (
    <Section title="AiSOC security operations">
      <div className="aisoc-head">
        <p className="muted">
          AiSOC is an open-source, self-hosted security operations center. Vantrel sends its audit events to AiSOC
          (sign-ins, lockouts, user and role changes, approvals, P6 pushes, and an audit log that does not verify), so
          your security team sees Vantrel with the company's other systems and AiSOC's detections and AI triage run on
          them.
        </p>
        <ConsoleButton address={settings.consoleUrl} />
      </div>
      <DeliveryLine settings={settings} />
      <form className="aisoc-form" noValidate onSubmit={submitting(action, save)}>
        <CheckBox
          label="Send Vantrel audit events to AiSOC"
          checked={settings.enabled}
          onChange={(enabled) => change({ enabled })}
        />
        <div className="settings-fields">
          <Field label="AiSOC console address">
            <TextInput
              type="url"
              placeholder="http://aisoc.example.lan:3000"
              value={settings.consoleUrl}
              onChange={(consoleUrl) => change({ consoleUrl })}
            />
          </Field>
          <Field label="Ingest address">
            <TextInput
              type="url"
              placeholder="http://aisoc.example.lan:8081"
              value={settings.ingestUrl}
              onChange={(ingestUrl) => change({ ingestUrl })}
            />
          </Field>
        </div>
        <div className="settings-fields">
          <SecretField
            label="Push token"
            hint="From AiSOC: Connectors › Reveal push URL"
            value={settings.token}
            onChange={(token) => change({ token })}
          />
          <Field label="Tenant ID">
            <TextInput value={settings.tenantId} onChange={(tenantId) => change({ tenantId })} />
          </Field>
        </div>
        <div className="settings-fields">
          <Field label="Events to send">
            <Select value={settings.forward} options={kindsOfEvents} onChange={(forward) => change({ forward })} />
          </Field>
          <Field label="Connector name in AiSOC">
            <TextInput value={settings.connectorId} onChange={(connectorId) => change({ connectorId })} />
          </Field>
        </div>
        <div className="inline">
          <button type="submit" className="tb primary" disabled={action.busy}>
            Save
          </button>
          <button type="button" className="tb framed" disabled={action.busy || !settings.ingestUrl} onClick={test}>
            Send a test event
          </button>
          {(status?.queued ?? 0) > 0 && (
            <button type="button" className="tb framed" disabled={action.busy} onClick={flush}>
              Send waiting events now
            </button>
          )}
        </div>
      </form>
      <ActionMessage action={failure ? { message: failure, failed: true } : action} />
      <HowToConnect />
    </Section>
  );
}

/**
 * Fifteen seconds between two reads of the status; the first read does not wait for the timer.
 */
const refreshMs = 15_000;

/** The settings as they are on the screen. Only the state of the delivery is read again and again. */
function useAisocSettings(server: Administration) {
  const [settings, setSettings] = useState<AisocSettings | null>(null);
  const [failure, setFailure] = useState('');
  useEffect(() => {
    // An answer may arrive after the form has gone or the server has changed; this flag makes such
    // an answer count for nothing.
    let isShown = true;
    const refresh = async () => {
      try {
        const answer = await server.getAisoc();
        if (!isShown) return;
        // The first answer is taken whole. Later ones bring in just their status: if the user has
        // typed a new console address and the queue has grown to 3, the address stays as typed and
        // the 3 appears. An answer without a status leaves the last one standing.
        setSettings((shown) => (shown ? { ...shown, ...(answer.status && { status: answer.status }) } : answer));
        setFailure('');
      } catch (error) {
        // The settings are left as they are, so a dropped connection costs no typed text; the next
        // good answer clears the message.
        if (isShown) setFailure(messageOf(error));
      }
    };
    void refresh();
    const timer = setInterval(refresh, refreshMs);
    return () => {
      isShown = false;
      clearInterval(timer);
    };
  }, [server]);
  return { settings, setSettings, failure, setFailure };
}

function ConsoleButton({ address }: { address: string }) {
  // Goes by the address in the field, saved or not. The button stays disabled until a page address
  // can be made of it.
  const page = webPageAt(address);
  // The console opens in a new tab with no handle on this window and without being told the page
  // it came from.
  const open = () => page && window.open(page, '_blank', 'noopener,noreferrer');
  return (
    <button
      type="button"
      className="tb primary"
      disabled={!page}
      title={page ? address : 'Set the console address first'}
      onClick={open}
    >
      Open AiSOC console ↗
    </button>
  );
}

/**
 * The cases go by rank: sending that is off comes before an error, and an error before the good
 * news. A status that is missing counts as nothing sent and nothing waiting.
 */
function DeliveryLine({ settings: { enabled, status = {} } }: { settings: AisocSettings }) {
  const { sent = 0, queued = 0, lastSentAt, lastError, lastErrorAt } = status;
  // An error left from before colours the line, though its text is not shown while sending is off.
  if (!enabled) return <p className={lastError ? 'bad' : 'muted'}>Sending is off.</p>;
  if (lastError) {
    return (
      <p className="bad">
        Last attempt failed ({lastErrorAt ? formatLocalDateTime(lastErrorAt) : ''}): {lastError}.{' '}
        {counted(queued, 'event waits and is', 'events wait and are')} sent again automatically.
      </p>
    );
  }
  const last = lastSentAt ? `, last at ${formatLocalDateTime(lastSentAt)}` : '';
  const waiting = queued > 0 ? `; ${queued} waiting` : '';
  // With 12 sent and 3 queued, the line gives the 12, the time of the last delivery if there was
  // one, and "; 3 waiting".
  return (
    <p className="muted">{`Sending is on. ${counted(sent, 'event')} sent since the server started${last}${waiting}.`}</p>
  );
}
