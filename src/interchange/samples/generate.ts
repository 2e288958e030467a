/*
 * Turns a short description of a project into the text of an XER file and the boxes of its model.
 * Activities give only durations, links and delays; the network is calculated twice in whole
 * working days, and the day numbers then become dates by way of a list of the calendar's working
 * days. Progress follows from where the data date falls between an activity's start and finish.
 * Boxes carry the code of their activity as a property, which ties the model to the schedule.
 */
import { dayMs, type Time } from '../../basics/time';
import { standardCalendar, type WorkCalendar } from '../../core/calendar/calendar';
import type { Point3 } from '../../core/model/records';
import { formatXerDate } from '../xer/rows';
import { boxModel, type DemoBox } from './boxes';
import { type SampleDays, type SampleWork, sampleCpm, sampleLinksInto } from './sample-cpm';
import { dayEnds } from './sample-rows';
import { buildSampleXer, type SampleLoading, type SampleResource, type SampleTask } from './sample-xer';
import { uaeSixDayCalendar } from './uae-calendar';

/** A sample whose dates and progress follow from its logic. Its dates are days such as "2026-10-19". */
export interface SampleSpec {
  kind: string;
  projId: string;
  code: string;
  name: string;
  eps: string[];
  start: string;
  dataDate: string;
  sixDay?: boolean;
  modelName: string;
  /** Names by code. */
  wbs: Record<string, string>;
  zones?: Record<string, string>;
  resources: SampleResource[];
  acts: SampleActivitySpec[];
}

export interface SampleActivitySpec extends SampleWork {
  name: string;
  wbs: string;
  zone?: string;
  res?: SampleLoading;
  geo?: SampleGeometry[];
  profile?: string;
  finishMilestone?: boolean;
}

export interface SampleGeometry {
  type: string;
  name: string;
  /** The centre. */
  c: Point3;
  /** The size. */
  s: Point3;
  color: string;
  opacity?: number;
  storey?: string;
}

interface GeneratedSample {
  xer: string;
  boxes: DemoBox[];
  profileFor: (activityCode: string) => string;
}

/** An activity with its working days, of which a milestone has none, and what it follows. */
export function work(
  code: string,
  name: string,
  wbs: string,
  d: number,
  preds: SampleWork['preds'] = [],
  more: Partial<SampleActivitySpec> = {},
): SampleActivitySpec {
  return { code, name, wbs, d, preds, ...more };
}

/** A box by its centre and its size. */
export function box(type: string, name: string, c: Point3, s: Point3, color: string, storey?: string): SampleGeometry {
  return { type, name, c, s, color, ...(storey && { storey }) };
}

/** Work that is repeated from zone to zone, for one of them. */
export function inZone(zone: string, label: string, acts: readonly SampleActivitySpec[]): SampleActivitySpec[] {
  return acts.map((act) => ({ ...act, zone, name: `${act.name} – ${label}` }));
}

/** Schedules a sample without its delays for the baseline and with them for the current dates, up to its data date. */
export function generateSample(spec: SampleSpec): GeneratedSample {
  const { projId, code, acts, resources, zones } = spec;
  const calendar = spec.sixDay ? uaeSixDayCalendar() : standardCalendar('1');
  // For project 330 the root is 3300, and the nodes below it follow as 3301, 3302 and so on.
  // Resources count from that same number, and tasks from 330000.
  const rootId = `${projId}0`;
  const idAt = (position: number) => String(Number(rootId) + position + 1);
  const wbs = Object.entries(spec.wbs).map(([node, name], at) => [idAt(at), rootId, node, name] as const);
  const wbsIds = new Map(wbs.map(([id, , node]) => [node, id]));
  const datesOf = dating(spec, calendar);

  const xer = buildSampleXer({
    projId,
    projCode: code,
    dataDate: dayEnds(calendar).morning(spec.dataDate),
    calendar,
    currency: 'AED',
    remainingFromDataDate: true,
    wbs: [[rootId, '', code, spec.name], ...wbs],
    tasks: acts.map((act, at) => ({
      id: String(Number(projId) * 1000 + at),
      code: act.code,
      name: act.name,
      wbs: wbsIds.get(act.wbs)!,
      type: act.finishMilestone ? 'TT_FinMile' : act.d === 0 ? 'TT_Mile' : 'TT_Task',
      codes: act.zone ? { Zone: act.zone } : {},
      ...datesOf(act),
    })),
    codeNames: zones ? { Zone: zones } : {},
    resources: resources.map((resource, at) => [idAt(at), ...resource]),
    loading: Object.fromEntries(acts.map((act) => [act.code, act.res ?? {}])),
    rels: acts.flatMap(sampleLinksInto),
    units: Object.fromEntries(resources.map(([, , , unit]) => [unit, unit === 'h' ? 'Hour' : unit])),
  });
  const profiles = new Map(acts.map((act) => [act.code, act.profile]));
  return { xer, boxes: boxesOf(spec), profileFor: (activityCode) => profiles.get(activityCode) ?? 'install' };
}

/** The first working days of a calendar from a day on. */
function workingDayList({ week, holidays }: WorkCalendar, startDate: string, count: number): Time[] {
  const days: Time[] = [];
  // A date without a time is parsed as midnight UTC, so steps of a day stay at midnight and can be
  // compared with the holidays. A week without working hours would keep this loop from ending.
  for (let day = Date.parse(startDate); days.length < count; day += dayMs) {
    if (week[new Date(day).getUTCDay()].length > 0 && !holidays.includes(day)) days.push(day);
  }
  return days;
}

type Dating = Pick<SampleTask, 'start' | 'finish' | 'bStart' | 'bFinish' | 'pct' | 'float'>;

function dating({ acts, start, dataDate }: SampleSpec, calendar: WorkCalendar): (act: SampleActivitySpec) => Dating {
  const baseline = sampleCpm(acts, false);
  const current = sampleCpm(acts, true);
  const daysToDataDate = (Date.parse(dataDate) - Date.parse(start)) / dayMs;
  // The data date lies at most as many working days as calendar days after the start, so the list
  // reaches it. The one more entry is for a milestone that starts where the last work ends.
  const days = workingDayList(calendar, start, Math.max(daysToDataDate, ...current.ef.values()) + 1);
  const today = days.findIndex((day) => day >= Date.parse(dataDate));
  // A finish milestone at the very start asks for index −1 and gets the first day.
  const day = (index: number) => formatXerDate(days[Math.max(0, index)]).slice(0, 10);
  const { morning, evening } = dayEnds(calendar);

  return ({ code, d, finishMilestone }) => {
    const datesBy = ({ es, ef }: SampleDays) => {
      // `ef` is the day after the last one worked: from 3 to 8, work starts on the morning of day
      // 3 and finishes on the evening of day 7. A finish milestone at 8 falls on that same
      // evening, not on the next morning.
      const first = finishMilestone ? evening(day(es.get(code)! - 1)) : morning(day(es.get(code)!));
      return [first, d === 0 ? first : evening(day(ef.get(code)! - 1))];
    };
    const [first, last] = datesBy(current);
    const [bStart, bFinish] = datesBy(baseline);
    const from = current.es.get(code)!;
    const to = current.ef.get(code)!;
    // With day 10 as today, work from 5 to 12 is 5 / 7 done, or 71 %. Unfinished work stops at 95.
    // Where both days are the same this divides by zero, but then one of the first two cases below
    // applies and the number is not used.
    const underWay = Math.min(95, Math.round(((today - from) / (to - from)) * 100));
    const pct = from >= today ? 0 : to <= today ? 100 : underWay;
    return { start: first, finish: last, bStart, bFinish, pct, float: current.tf.get(code)! * calendar.hoursPerDay };
  };
}

function boxesOf({ kind, acts }: SampleSpec): DemoBox[] {
  const { boxes, add } = boxModel(kind, () => ['NetVolume']);
  for (const { code, zone, geo = [] } of acts) {
    // Without a storey of its own, a box goes to the zone of its activity, or else to the site.
    for (const { type, name, c, s, color, opacity, storey = zone ?? 'Site' } of geo) {
      add({ type, activity: code, storey, color, opacity, properties: zone ? { Zone: zone } : {} }, [name, c, s]);
    }
  }
  return boxes;
}
