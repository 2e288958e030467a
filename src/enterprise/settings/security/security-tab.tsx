import { useEffect, useEffectEvent, useState } from 'react';
import type { SecurityPolicy } from '../../../interchange/team/administration';
import { configStore } from '../../../state/config-store';
import { type Administration, administeredServer } from '../../../storage/administration';
import { ActionMessage, useActionInTurn } from '../../../ui/use-action';
import { Approvals } from './approvals';
import { AuditLog, useAuditLog } from './audit-log';
import { type MessageLine, speakingIn, useMessageLine } from './use-message-line';
import './security.css';

/** Who may send progress to Primavera P6, what waits for approval, and what has been done on the server. */
export function SecurityTab() {
  const server = configStore.useValue(({ backend }) => administeredServer(backend));
  return server && <Security key={server.place} server={server} />;
}

function Security({ server }: { server: Administration }) {
  const line = useMessageLine();
  const log = useAuditLog(server, line);
  // Each change is itself an entry of the log.
  const [policy, change] = usePolicy(server, line, log.reload);
  return (
    <>
      <Approvals server={server} policy={policy} onChange={change} line={line} onDecided={log.reload} />
      <AuditLog server={server} log={log} policy={policy} onChange={change} line={line} />
      <div className="message-line">
        <ActionMessage action={line} />
      </div>
    </>
  );
}

/** The policy once it is loaded, and what saves a changed field of it at once. */
function usePolicy(server: Administration, line: MessageLine, onSaved: () => void) {
  const [policy, setPolicy] = useState<SecurityPolicy | null>(null);
  const action = speakingIn(line, useActionInTurn());
  const take = (asked: () => Promise<SecurityPolicy>, message?: string) =>
    action.run(async ({ isLatest }) => {
      const answer = await asked();
      if (isLatest()) setPolicy(answer);
      return message;
    });
  const load = useEffectEvent(() => take(server.getSecurity));
  useEffect(() => void load(), []);
  const change = (field: Partial<SecurityPolicy>) => take(() => server.setSecurity(field).finally(onSaved), 'Saved.');
  return [policy, change] as const;
}
