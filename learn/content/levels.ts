/*
 * Describes the four levels of the course as plain data, a number with a title and a short text.
 */
import type { LevelNumber } from './records';

export interface CourseLevel {
  n: LevelNumber;
  title: string;
  blurb: string;
}

/**
 * The entries stand in rising order of `n`, so level 1 is at place 0. Keep number and place in
 * step when editing.
 */
export const LEVELS: CourseLevel[] = [
  {
    n: 1,
    title: 'Foundations',
    blurb: 'What a plan is, how scope becomes activities, and how the links between them yield the finish date.',
  },
  {
    n: 2,
    title: 'Building the schedule',
    blurb: 'Levels of detail, baselines, people and money on the programme, and progress that means something.',
  },
  {
    n: 3,
    title: 'Measuring and controlling',
    blurb: 'Earned value in money and in time, schedule quality, risk and contingency, and how lost time is won back.',
  },
  {
    n: 4,
    title: 'Contracts, delay and claims',
    blurb: 'What the contract asks of a programme, how delay is analysed, and how an extension of time is won.',
  },
];
