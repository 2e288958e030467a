import { findVisible, findVisibleByText, isLowerTabActive, lowerTab } from '../targets';

// What the tours show and press. Several screens keep these names for their sake.

export const layoutSwitch = '.mode-switch';

export const ganttPane = '.gantt-body';
export const findBox = '.p6-find';
export const layoutBar = '.p6-layoutbar';
export const filterChoice = '.p6-layoutbar select';
export const baselineBars = '.p6-layoutbar .p6-blbtn';
export const bottomPane = '.p6-lower';
export const bottomViewChoice = '.p6-lowersel';
export const details = '.p6-lowerbody';
export const p6StatusBar = '.p6-status';

export const timelineStrip = '.msp-tl';

/** What stands beside a dashboard that is customised. */
export const inspector = '.inspector';
export const dashboardTemplate = () => findVisibleByText('.dash-new', 'Planning dashboard');
export const dashboardButton = (label: string) => () => findVisibleByText('.dash-bar button', label);

/** A tab of the details, and once it is open, the field in it that is to be filled. */
export function tabThenField(label: string, field: string): () => Element | undefined {
  return () => (isLowerTabActive(label) ? findVisible(field) : undefined) ?? lowerTab(label)();
}
