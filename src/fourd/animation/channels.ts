/**
 * Names the three channels of keys and gives each its label and colour.
 */
export const channels = ['camera', 'time', 'view'] as const;
export type Channel = (typeof channels)[number];

export const animationChannelLabels = { camera: 'Camera', time: 'Date', view: 'View' } as const;
export const animationChannelColors = { camera: '#3b7dd8', time: '#d4a574', view: '#8a5a3b' } as const;
