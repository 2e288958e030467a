import type { LevelReview } from '../course';

export const delayClaim: LevelReview = { id: 'B4', lvl: 4, name: 'CLAIM', tag: '', intro: '', brief: [], stages: [] };
