import { isRecord } from '../../basics/shapes';
import { takingTurns } from '../../basics/turns';
import type { SharedSettings } from '../backend';
import { type CommonFile, changeCommonFile, readCommonFile } from './common-file';
import type { Folder } from './folder';

type Settings = Map<string, unknown>;

/** The shared settings of a folder. They are read once; every change reads them afresh. */
export function folderSettings(folder: Folder): SharedSettings {
  let known: Settings | undefined;
  // Quick changes of one page arrive in their order, and do not use up each other's attempts.
  const inTurn = takingTurns();

  const changeShared: SharedSettings['changeShared'] = (key, change) =>
    inTurn(async () => {
      let changed: Settings = new Map();
      await changeCommonFile(folder, settingsFile, ({ content }) => {
        changed = new Map(content).set(key, change(content?.get(key)));
        return changed;
      });
      known = changed;
      return changed.get(key);
    });

  return {
    getShared: (key) =>
      inTurn(async () => {
        known ??= (await readCommonFile(folder, settingsFile)).content ?? new Map();
        return known.get(key);
      }),
    changeShared,
    whenSignedIn: folder.whenSignedIn,
  };
}

const settingsFile: CommonFile<Settings> = {
  name: 'vantrel-shared.json',
  title: 'shared settings',
  shape: (json) => (isRecord(json) ? new Map(Object.entries(json)) : undefined),
  toJson: (settings) => Object.fromEntries(settings),
};
