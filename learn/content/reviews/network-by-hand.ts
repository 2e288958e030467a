import type { LevelReview } from '../course';

export const networkByHand: LevelReview = {
  id: 'B1',
  lvl: 1,
  name: 'NETWORK',
  tag: '',
  intro: '',
  brief: [],
  stages: [],
};
