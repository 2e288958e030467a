import type { LevelReview } from '../course';

export const monthlyReport: LevelReview = {
  id: 'B3',
  lvl: 3,
  name: 'REPORT',
  tag: '',
  intro: '',
  brief: [],
  stages: [],
};
