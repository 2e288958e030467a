import { webPageAt } from '../../src/basics/web-address';
import type { AisocSettings } from '../../src/interchange/team/administration';
import { readSetting } from '../database/stored-settings';
import type { Services } from '../services';

/** The settings with the token in the clear, for sending. */
export type Forwarding = Omit<AisocSettings, 'status'>;

/** The settings as they are stored. */
interface StoredForwarding extends Omit<Forwarding, 'token'> {
  sealedToken: string;
}

export const noForwarding: StoredForwarding = {
  enabled: false,
  consoleUrl: '',
  ingestUrl: '',
  tenantId: '',
  forward: 'security',
  connectorId: 'vantrel-4d',
  sealedToken: '',
};

export async function forwardingOf({ database, vault }: Services): Promise<Forwarding> {
  const { sealedToken, ...settings } = (await readSetting<StoredForwarding>(database, 'aisoc')) ?? noForwarding;
  return { ...settings, token: vault.open(sealedToken, ...tokenDestination(settings)) ?? '' };
}

/** The token goes only to the host and the tenant that it was saved with. */
export function tokenDestination({ ingestUrl, tenantId }: Pick<Forwarding, 'ingestUrl' | 'tenantId'>): string[] {
  return ['aisoc', webPageAt(ingestUrl)?.origin ?? '', tenantId];
}
