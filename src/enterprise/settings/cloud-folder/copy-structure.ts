/*
 * Goes through the shared settings one by one and joins the source's value into the folder's, with
 * a rule for each key that lets the folder win. The join runs inside changeSharedSetting, on the
 * value that it passes in, so nothing is worked out from an earlier reading. A setting that the
 * source lacks is skipped.
 */
import { entryOf } from '../../../basics/grouping';
import { epsPathKey, epsPathsOf } from '../../../core/company/eps-path';
import { type Portfolio, portfoliosOf } from '../../../core/company/project-portfolio';
import { readCodeTypes, unionCodeTypes } from '../../../core/edits/code-types';
import { managersOf } from '../../../state/company-settings';
import {
  changeSharedSetting,
  getSharedSetting,
  type SharedSettingKey,
  sharedSettingKeys,
} from '../../../state/shared-settings';
import type { StorageBackend } from '../../../storage/backend';

/** Gives a cloud folder what it lacks of the structure that another place has. What the team has stays as it is. */
export async function copyStructure(source: StorageBackend, folder: StorageBackend): Promise<void> {
  for (const key of sharedSettingKeys) {
    const more = getSharedSetting(key, null, source);
    if (more !== null) await changeSharedSetting(key, null, (stored) => joined[key](stored, more), folder);
  }
}

const unionOfTypes = (stored: unknown, more: unknown) => unionCodeTypes(readCodeTypes(stored), readCodeTypes(more));

/**
 * Being a Record over the key type, it fails to compile when a new setting has no rule. Where
 * later entries win, as with the managers, the stored ones must come last.
 */
const joined: Record<SharedSettingKey, (stored: unknown, more: unknown) => unknown> = {
  'vantrel.eps.v1': (stored, more) => {
    const paths = epsPathsOf(stored);
    const known = new Set(paths.map(epsPathKey));
    return [...paths, ...epsPathsOf(more).filter((path) => !known.has(epsPathKey(path)))];
  },
  'vantrel.portfolios.v1': (stored, more) => {
    const portfolios = new Map<string, Portfolio>();
    for (const portfolio of [...portfoliosOf(stored), ...portfoliosOf(more)]) {
      // Stored portfolios come first, so a shared id keeps the team's name and only gains
      // projects: C, A joined with A, B gives C, A, B.
      const known = entryOf(portfolios, portfolio.id, () => portfolio);
      const projectIds = [...new Set([...known.projectIds, ...portfolio.projectIds])];
      portfolios.set(portfolio.id, { ...known, projectIds });
    }
    return [...portfolios.values()];
  },
  'vantrel.epsobs.v1': (stored, more) => Object.fromEntries([...managersOf(more), ...managersOf(stored)]),
  'vantrel.projectcodes.v1': unionOfTypes,
  'vantrel.activitycodes.v1': unionOfTypes,
};
