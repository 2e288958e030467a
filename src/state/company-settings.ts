import { useState } from 'react';
import { aText, valuesOf } from '../basics/shapes';
import { type EpsNode, epsPathsOf } from '../core/company/eps-path';
import { type Portfolio, portfoliosOf } from '../core/company/project-portfolio';
import type { StorageBackend } from '../storage/backend';
import { changeSharedSetting, changeSharedSettingAtOnce, getSharedSetting } from './shared-settings';
import { useWindowEvent } from './window-events';

/** The paths of the enterprise structure that are there even without a project. */
export function readEpsList(backend?: StorageBackend): EpsNode[][] {
  return epsPathsOf(getSharedSetting('vantrel.eps.v1', [], backend));
}

/** Changes the list as it is stored at this moment, in the place in use or in one that long work has begun in. */
export function writeEpsList(
  change: (paths: EpsNode[][]) => readonly (readonly EpsNode[])[],
  backend?: StorageBackend,
): Promise<void> {
  return changeSharedSetting('vantrel.eps.v1', [], (stored) => change(epsPathsOf(stored)), backend);
}

export function useEpsList(): readonly EpsNode[][] {
  return useAsItIs(readEpsList);
}

/** Who is responsible, by the key of an EPS node: the name of an element of the OBS. */
type EpsManagers = ReadonlyMap<string, string>;

function readEpsManagers(): EpsManagers {
  return managersOf(getSharedSetting('vantrel.epsobs.v1', {}));
}

/** It is seen at once, and reaches the team a little later. */
export function setEpsManager(key: string, name: string): Promise<void> {
  return changeSharedSettingAtOnce('vantrel.epsobs.v1', {}, (stored) =>
    Object.fromEntries(new Map(managersOf(stored)).set(key, name)),
  );
}

/** Those of a value from outside. */
export function managersOf(value: unknown): EpsManagers {
  return new Map(Object.entries(valuesOf(aText)(value) ?? {}));
}

export function readPortfolios(): Portfolio[] {
  return portfoliosOf(getSharedSetting('vantrel.portfolios.v1', []));
}

/** Changes the list as it is at this moment. It is seen at once, and reaches the team a little later. */
export function writePortfolios(change: (portfolios: Portfolio[]) => Portfolio[]): Promise<void> {
  return changeSharedSettingAtOnce('vantrel.portfolios.v1', [], (stored) => change(portfoliosOf(stored)));
}

/** The portfolios as they are at every moment. */
export function usePortfolios(): readonly Portfolio[] {
  return useAsItIs(readPortfolios);
}

export function useEpsManagers(): EpsManagers {
  return useAsItIs(readEpsManagers);
}

function useAsItIs<Value>(read: () => Value): Value {
  const [value, setValue] = useState(read);
  useWindowEvent('vantrel:portfolios', () => setValue(() => read()));
  return value;
}
