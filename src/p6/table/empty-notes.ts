/** What each view of the activities says when it has none to show. */
export const noActivities = 'This project has no activities yet. Add one with the Add button or the Insert key.';
export const noMatch = 'No activity matches the filter or the find text.';
