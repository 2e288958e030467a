import type { LevelReview } from '../course';

export const baselineReview: LevelReview = {
  id: 'B2',
  lvl: 2,
  name: 'BASELINE',
  tag: '',
  intro: '',
  brief: [],
  stages: [],
};
