import { readCodeTypes } from '../core/edits/code-types';
import type { CodeType } from '../core/schedule/schedule';
import { getSharedSetting } from './shared-settings';

/** The activity code types that projects share. */
export function loadSharedActivityCodes(): CodeType[] {
  return readCodeTypes(getSharedSetting('vantrel.activitycodes.v1', []));
}

/** The project code types of the whole organisation. */
export function loadProjectCodeTypes(): CodeType[] {
  return readCodeTypes(getSharedSetting('vantrel.projectcodes.v1', []));
}
