/*
 * Reads the server's audit entries page by page and shows them with a filter, a check of their
 * integrity, a CSV export and the choice of how long they are kept. The hook holds the filter and
 * the entries apart from the component, so that its caller can also reload the log when something
 * else has changed. A new view object, from a choice or a reload, starts again at the first page,
 * while asking for older entries appends to those shown. Reading, verifying and exporting run as
 * separate actions that share one message line.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { formatLocalDateTime } from '../../../basics/dates';
import { counted } from '../../../basics/texts';
import { timeToDateInput } from '../../../basics/time';
import type { SecurityPolicy } from '../../../interchange/team/administration';
import { type AuditEntry, type AuditVerification, auditActionLabels } from '../../../interchange/team/audit';
import { saveBlob } from '../../../platform/files';
import type { Administration } from '../../../storage/administration';
import { type Choice, Select } from '../../../ui/controls/choices';
import { noneYet } from '../../../ui/controls/empty-list';
import { Field } from '../../../ui/controls/fields';
import { Grid, type GridColumn } from '../../../ui/controls/grid';
import { ToolButton } from '../../../ui/controls/tool-button';
import { useAction } from '../../../ui/use-action';
import { Section } from '../pieces';
import { auditDetailText } from './audit-detail-text';
import { type MessageLine, speakingIn } from './use-message-line';

/** The beginnings of actions. */
const filters: readonly Choice<string>[] = [
  ['', 'Everything'],
  ['login', 'Sign-ins'],
  ['user', 'Users'],
  ['project', 'Projects'],
  ['p6', 'P6'],
  ['approval', 'Approvals'],
  ['settings', 'Settings'],
  ['security', 'Security policy'],
  ['aisoc', 'AiSOC'],
];

/**
 * The values are days; 0 stands for no limit.
 */
const retentions: readonly Choice<SecurityPolicy['auditDays']>[] = [
  [0, 'Always'],
  [365, '1 year'],
  [730, '2 years'],
  [1825, '5 years'],
  [90, '90 days'],
];

/**
 * Also tells whether older entries may exist: the button for them shows while the count is a
 * multiple of this. With 100 entries it stays; with 120 the last page was short, so it goes.
 */
const pageSize = 50;

/** The entries that are shown: the newest of a kind, and older ones as they are asked for. */
export function useAuditLog(server: Administration, line: MessageLine) {
  // Another object of the same filter reads them again.
  const [view, setView] = useState({ filter: '' });
  // Null until the first page has arrived; an empty array means that nothing matches the filter.
  const [entries, setEntries] = useState<AuditEntry[] | null>(null);
  const action = speakingIn(line, useAction());
  // Continues after the entries it is given. If the last of them has seq 151, the server is asked
  // for those before 151; an empty list sets no bound and so gets the first page.
  const read = (shown: AuditEntry[]) =>
    action.run(async ({ isLatest }) => {
      const page = await server.listAudit({ action: view.filter, before: shown.at(-1)?.seq, limit: pageSize });
      // A page that arrives after a newer read has begun is dropped, or entries of two filters
      // could mix.
      if (isLatest()) setEntries([...shown, ...page]);
    });
  // An effect event sees the current filter without making the effect depend on it, so only a new
  // view object triggers a read.
  const readFirstPage = useEffectEvent(() => read([]));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each view is read once
  useEffect(() => void readFirstPage(), [view]);
  return {
    entries,
    filter: view.filter,
    choose: (filter: string) => {
      // What the line said belongs to the former view, and a successful read says nothing that
      // would replace it.
      line.show('');
      setView({ filter });
    },
    // The copy has the same filter but another identity, which is what the effect reacts to. Older
    // pages that were added are dropped, as the read starts from an empty list.
    reload: () => setView((current) => ({ ...current })),
    showOlder: () => {
      // While a read runs, the entries shown may still be those of the former filter, and must not
      // be continued under the new one.
      if (!action.busy) void read(entries ?? []);
    },
  };
}

interface AuditLogProps {
  server: Administration;
  log: ReturnType<typeof useAuditLog>;
  policy: SecurityPolicy | null;
  onChange: (change: Partial<SecurityPolicy>) => void;
  line: MessageLine;
}

/** What has been done on the server, and whether somebody has tampered with the record of it. */
export function AuditLog({ server, log, policy, onChange, line }: AuditLogProps) {
  const { entries, filter } = log;
  const [verification, setVerification] = useState<AuditVerification | null>(null);
  const verifying = speakingIn(line, useAction());
  const exporting = speakingIn(line, useAction());
  // If the call fails, the former result stays on the page and the failure shows in the message
  // line. The empty string at the end clears "Verifying…".
  const verify = () => {
    if (verifying.busy) return;
    void verifying.run(async ({ say }) => {
      say('Verifying…');
      setVerification(await server.verifyAudit());
      log.reload();
      return '';
    });
  };
  const exportLog = () => {
    if (exporting.busy) return;
    void exporting.run(async ({ say }) => {
      say('Exporting…');
      // The chosen filter is not passed on, so it has no influence on the export. The date in the
      // file name is that of the moment of the export.
      saveBlob(`vantrel-audit-${timeToDateInput(Date.now())}.csv`, await server.exportAudit());
      return '';
    });
  };

  return (
    <Section title="Audit log">
      <p className="muted">
        Every sign-in and every change on this server, in order. Each entry is chained to the one before it with a keyed
        hash, so a changed or removed entry shows when the log is verified.
      </p>
      <div className="inline">
        <ToolButton label="Verify the log" onClick={verify} />
        <ToolButton label="Export CSV" onClick={exportLog} />
        <span className="spacer" />
        <Field label="Show" className="inline">
          <Select value={filter} options={filters} onChange={log.choose} />
        </Field>
      </div>
      {verification && (
        <p className={verification.ok ? 'good' : 'bad'} role="status">
          {verificationText(verification)}
        </p>
      )}
      {entries && <Entries entries={entries} />}
      {entries && entries.length > 0 && entries.length % pageSize === 0 && (
        <ToolButton label="Show older" onClick={log.showOlder} />
      )}
      {policy && (
        <div className="inline">
          <Field label="Keep audit entries" className="inline">
            <Select value={policy.auditDays} options={retentions} onChange={(auditDays) => onChange({ auditDays })} />
          </Field>
          <p className="settings-note">
            A shorter time removes entries only after a day, so you can still put it back.
          </p>
        </div>
      )}
    </Section>
  );
}

/**
 * Puts the result in words. For example, 120 checked entries with the head at seq 120 read as 120
 * entries intact, "latest 120" and the first 12 characters of its hash. Only the first checkpoint
 * is mentioned. A failed check gives its reason alone, without counts.
 */
function verificationText({ ok, checked, head, checkpoints, reason }: AuditVerification): string {
  if (!ok) return `Not intact: ${reason}.`;
  const latest = head ? ` (latest ${head.seq}, ${head.hash.slice(0, 12)}…)` : '';
  const [checkpoint] = checkpoints;
  const removed = checkpoint
    ? ` ${counted(checkpoint.removed, 'older entry was', 'older entries were')} removed by retention on ${formatLocalDateTime(checkpoint.at)}.`
    : '';
  return `Verified: ${counted(checked, 'entry is', 'entries are')} intact${latest}.${removed}`;
}

/**
 * Typed by plain strings, so that an action without a label can be looked up too; its cell then
 * shows the raw name.
 */
const labels = new Map<string, string>(Object.entries(auditActionLabels));

const columns: readonly GridColumn<AuditEntry>[] = [
  { head: 'When', width: 166, cell: ({ at }) => formatLocalDateTime(at) },
  { head: 'Who', width: 200, cell: ({ actor }) => actor },
  {
    head: 'What',
    width: 148,
    // The words are searched for anywhere in the raw action name, not in the label, which is why
    // the raw name is also the tooltip.
    cell: ({ action }) => (
      <span title={action} className={/failed|locked|tampered|reject/.test(action) ? 'warns' : ''}>
        {labels.get(action) ?? action}
      </span>
    ),
  },
  { head: 'On', width: 110, cell: ({ target }) => target },
  { head: 'Details', cell: ({ detail }) => <span title={JSON.stringify(detail)}>{auditDetailText(detail)}</span> },
];

/**
 * Relies on the newest entry being first: its number is the longest. A seq of 1234 has 4 digits
 * and gives 18 + 8 × 4 = 50 pixels; an empty log gives 18.
 */
function Entries({ entries }: { entries: readonly AuditEntry[] }) {
  // As wide as the highest number and no wider: the texts need the room.
  const width = 18 + 8 * `${entries[0]?.seq ?? ''}`.length;
  const numbered: typeof columns = [{ head: '#', width, align: 'right', cell: ({ seq }) => seq }, ...columns];
  return (
    <div className="audit-entries">
      <Grid
        label="Audit log"
        columns={numbered}
        rows={entries}
        keyOf={({ seq }) => `${seq}`}
        empty={noneYet('entries', 'Each change on the server becomes one.')}
        isLog
      />
    </div>
  );
}
