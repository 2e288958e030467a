/** What stands in the place of the chart and of the player until the activities have dates. */
export const noDates = 'No dates yet. Press F9 to schedule.';
