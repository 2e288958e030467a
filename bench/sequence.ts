/*
 * Measures what playing a sequence costs, in two ways. The first subjects call the playback code
 * directly and compare compiling, a next frame or the live panel's figures with working out all
 * element states anew; they share the schedule, links and date kept in `linked`. The last two play
 * in a browser without a model and compare the work per frame, between project sizes or between
 * preview and player. There `frameCost` does the measuring, and expects a project to be imported
 * and the playback to be paused.
 */
import type { Page } from '@playwright/test';
import { hourMs } from '../src/basics/time';
import { livePanelReader } from '../src/core/model/playback/live-panel';
import { compileSequence } from '../src/core/model/playback/sequence';
import { elementStatesAt } from '../src/core/model/playback/states';
import { profilesWithGrowth } from '../src/core/model/profiles';
import { defaultSimSettings } from '../src/core/model/records';
import { scheduleSpan } from '../src/core/schedule/span';
import { importXerText, inBrowser, workDuring } from './browser';
import { makeLargeProject } from './large-project';
import { makeLargeXer } from './large-xer';
import { compare, type Figures, once, type Subject } from './measure';
import { largeProject } from './projects';

/** 50,000 elements, each linked to an activity of its own, and a date at which the work is in full swing. */
const linked = once(() => {
  const schedule = largeProject();
  const profiles = profilesWithGrowth();
  const links = schedule.activities.map(({ id }, place) => ({
    elementId: `element-${place}`,
    activityId: id,
    profileId: profiles[place % profiles.length].id,
  }));
  const ids = links.map(({ elementId }) => elementId);
  const { start, finish } = scheduleSpan(schedule)!;
  // A quarter of the way through: in a span of 400 days, day 100.
  const time = start + (finish - start) / 4;
  return {
    schedule,
    links,
    time,
    compile: () => compileSequence(schedule, links, profiles, ids, defaultSimSettings),
    // The copy has the same content but is a new array, so nothing remembered for the old array
    // itself can be reused. `compile` passes the same array each time.
    relink: () => compileSequence(schedule, [...links], profiles, ids, defaultSimSettings),
    allStates: () => elementStatesAt(schedule, links, profiles, ids, time),
  };
});

export const sequenceSubjects: Subject[] = [
  {
    name: 'sequence of 50,000 links: compiling after new links, with its first date / all states worked out anew',
    goal: 1.5,
    measure: () => {
      const { relink, allStates, time } = linked();
      // Asking for a date belongs to the timed part, so work that compiling leaves for the first
      // date is counted.
      return compare({ subject: () => relink().at(time), yardstick: allStates });
    },
  },
  {
    name: 'sequence of 50,000 links: compiling after new dates, with its first date / all states worked out anew',
    goal: 0.75,
    measure: () => {
      const { compile, allStates, time } = linked();
      return compare({ subject: () => compile().at(time), yardstick: allStates });
    },
  },
  {
    name: 'sequence of 50,000 links: the next frame / all states worked out anew',
    goal: 0.1,
    measure: () => {
      // Compiled once, outside the timed function, so that the frames can build on what the
      // sequence keeps from the one before.
      const sequence = linked().compile();
      let { time } = linked();
      const nextFrame = () => {
        // The local `time` moves on with every call, so no date is asked for twice: eight frames
        // make a day. The shared date in `linked` stays as it is.
        time += 3 * hourMs;
        sequence.at(time);
      };
      return compare({ subject: nextFrame, yardstick: linked().allStates });
    },
  },
  {
    name: 'live panel with 50,000 links: the figures of the next frame / all states worked out anew',
    goal: 0.02,
    measure: () => {
      const { schedule, links, allStates } = linked();
      // One reader serves all frames. A new one for each frame would have nothing to carry over
      // from the last.
      const figuresAt = livePanelReader();
      let { time } = linked();
      const nextFrame = () => {
        time += 3 * hourMs;
        figuresAt(schedule, links, time, 'current', 'off');
      };
      return compare({ subject: nextFrame, yardstick: allStates });
    },
  },
  {
    name: 'sequence without a model: a frame of player and Gantt pane with 50,000 activities / with 500',
    goal: 1.3,
    measure: () => inBrowser(measurePlaying),
  },
  {
    name: 'sequence without a model: a frame of an animation that is previewed / of the player, with 50,000 activities',
    goal: 1.2,
    measure: () => inBrowser(measurePreview),
  },
];

async function measurePlaying(page: Page): Promise<Figures> {
  const costs: number[] = [];
  // The order matters: the first cost becomes the subject, the second the yardstick.
  for (const count of [50_000, 500]) {
    await page.reload();
    await importXerText(page, makeLargeXer(makeLargeProject(count)).text);
    await page.getByLabel('Speed').selectOption('3 days/s');
    costs.push(await frameCost(page, 'Play'));
  }
  return { subject: costs[0], yardstick: costs[1] };
}

/** Both pass through three days a second. */
async function measurePreview(page: Page): Promise<Figures> {
  await importXerText(page, makeLargeXer(makeLargeProject(50_000)).text);
  await page.getByLabel('Speed').selectOption('3 days/s');
  await page.getByRole('button', { name: 'Animation', exact: true }).click();
  await page.getByRole('button', { name: 'New', exact: true }).click();
  await page.getByLabel('Length').fill('200');
  const costs: Record<'Preview' | 'Play', number[]> = { Preview: [], Play: [] };
  for (let round = 0; round < 3; round++) {
    // Taking turns spreads a slow spell of the machine over both. The smallest of three costs is
    // then the one least disturbed.
    for (const start of ['Preview', 'Play'] as const) costs[start].push(await frameCost(page, start));
  }
  return { subject: Math.min(...costs.Preview), yardstick: Math.min(...costs.Play) };
}

/** The milliseconds of browser work for one frame of what a button starts, over two hundred of them. */
async function frameCost(page: Page, start: string): Promise<number> {
  const frames = (count: number) =>
    page.evaluate(async (left) => {
      // Waits for exactly `count` frames, one after the other, while the playback goes on by
      // itself.
      while (left-- > 0) await new Promise(requestAnimationFrame);
    }, count);
  // The match is exact, as a button whose longer name merely contains the word would otherwise fit
  // too.
  await page.getByRole('button', { name: start, exact: true }).click();
  // Thirty frames pass first, so that the cost of starting is not counted.
  await frames(30);
  const work = await workDuring(page, () => frames(200));
  // Stops the playback, so that the next call can start it again. The division then gives the cost
  // of a frame: 600 ms of work over 200 frames is 3 ms.
  await page.getByRole('button', { name: 'Pause' }).click();
  return work / 200;
}
