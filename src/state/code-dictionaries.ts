import { readCodeTypes } from '../core/edits/code-types';
import type { CodeType } from '../core/schedule/schedule';
import { changeSharedSetting, getSharedSetting, type SharedSettingKey } from './shared-settings';

/** The activity code types that projects share. */
export const loadSharedActivityCodes = () => load('vantrel.activitycodes.v1');

/** The project code types of the whole organisation. */
export const loadProjectCodeTypes = () => load('vantrel.projectcodes.v1');

/** A change of a list as it is stored now: others may have changed it since it was read here. */
type Change = (stored: CodeType[]) => CodeType[];

export const saveSharedActivityCodes = (change: Change) => save('vantrel.activitycodes.v1', change);

export const saveProjectCodeTypes = (change: Change) => save('vantrel.projectcodes.v1', change);

function load(key: SharedSettingKey): CodeType[] {
  return readCodeTypes(getSharedSetting(key, []));
}

function save(key: SharedSettingKey, change: Change): Promise<void> {
  return changeSharedSetting(key, [], (stored) => change(readCodeTypes(stored)));
}
