import { resultOf, type Steps, stages } from '../../basics/steps';
import type { Time } from '../../basics/time';
import { type EncodedText, encodeWindows1252 } from '../../basics/windows-1252';
import { standardCalendar, type WorkCalendar } from '../../core/calendar/calendar';
import { updateP6CalendarData, writeP6CalendarData } from '../../core/calendar/p6-calendar';
import { withWholePlaces } from '../../core/edits/wbs';
import { defaultCalendar, hoursPerDay } from '../../core/schedule/lookups';
import { organisationOf, responsibleObs } from '../../core/schedule/obs';
import type { Schedule, WbsNode, XerRow, XerTables } from '../../core/schedule/schedule';
import { earliestStart } from '../../core/schedule/span';
import { rootWbs, rowsOf, xerSourceOf } from '../../core/schedule/xer-source';
import { encoded } from '../values';
import { ownCalendar, withoutInherited } from './calendars';
import { wbsStatuses } from './codes';
import { listRows, startXerExport, type XerExport } from './export-state';
import { removeRecords, removeSharedRecords } from './remove-records';
import { goneIds, isXerId, mergeXerRow, replaceXerRows, upsertXerRows, xerRowCounter } from './row-edits';
import { descriptionHtml, formatXerAmount, formatXerDate, formatXerFlag, formatXerHours } from './rows';
import { criticalFields, scheduleOptionsRow, writeScheduleOptions } from './schedule-options';
import { sentTables } from './sent-tables';
import { headerRow, headerTable } from './tables';
import { usualTexts } from './usual-texts';
import { writeActivities, writeRelationships } from './write-activities';
import { writeActivityCodes, writeProjectCodes } from './write-codes';
import { writeBudgetChanges, writeCostAccounts, writeExpenses, writeFunding, writeSpendingPlan } from './write-costs';
import { writeAssignments, writeCurves, writeResources, writeRoles } from './write-resources';
import { writeShifts } from './write-shifts';
import { writeNotebooks, writeSteps } from './write-steps-and-notebooks';
import { writeXerText } from './write-text';
import { writeUserFields } from './write-user-fields';

/** The XER file of a schedule. */
export function exportXer(schedule: Schedule): EncodedText {
  const parts: Uint8Array[] = [];
  const { lostCharacters } = resultOf(exportXerInSteps(schedule, (part) => parts.push(part)));
  const bytes = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let filled = 0;
  for (const part of parts) {
    bytes.set(part, filled);
    filled += part.length;
  }
  return { bytes, lostCharacters };
}

/** The same in short steps, which hand on the bytes part by part. The result also has what is to be kept of the file. */
export function* exportXerInSteps(
  schedule: Schedule,
  onPart: (bytes: EncodedText['bytes']) => void,
): Steps<{ lostCharacters: number; sentXer: XerTables }> {
  const [building, writing, keeping] = stages([6, 4, 1]);
  const work = yield* building(writtenIntoXer(schedule));
  let lostCharacters = 0;
  const encode = (text: string) => {
    const encoded = encodeWindows1252(text);
    lostCharacters += encoded.lostCharacters;
    onPart(encoded.bytes);
  };
  const special = yield* writing(writeXerText(work.tables, encode));
  return { lostCharacters, sentXer: yield* keeping(sentTables(work, schedule.projectId, special)) };
}

/** Writes a schedule into the tables that it was read from; without any, into those of a new project. */
function* writtenIntoXer(schedule: Schedule): Steps<XerExport> {
  const [reading, ofActivities, ofLinks, ofOthers] = stages([3, 4, 2, 1]);
  const source = xerSourceOf(schedule);
  const project = source ? schedule : asNewProject(schedule);
  const work = yield* reading(startXerExport(source ?? xerSkeletonTables(project), project));
  writeCalendars(work);
  yield* ofActivities(writeActivities(work));
  yield* ofLinks(writeRelationships(work));
  yield* ofOthers(mergeScheduleIntoXer(work));
  return work;
}

/** The schedule with what every project of P6 has: a number, a calendar, a planned start and who answers for it. */
function asNewProject(schedule: Schedule): Schedule {
  const calendars = schedule.calendars.length > 0 ? schedule.calendars : [standardCalendar('1')];
  // What P6 calls the top of its organisation, as long as nobody gives it another name.
  const obs = schedule.obs?.length ? schedule.obs : [{ id: '1', parentId: null, name: 'Enterprise' }];
  return {
    ...schedule,
    projectId: isXerId(schedule.projectId) ? schedule.projectId : '1',
    calendars,
    defaultCalendarId: defaultCalendar({ ...schedule, calendars }).id,
    obs,
    obsId: schedule.obsId || organisationOf(obs).topDown[0].id,
    plannedStart: schedule.plannedStart ?? earliestStart(schedule.activities),
  };
}

/** The file of a project that has nothing yet but the root of its WBS and its scheduling options. */
function xerSkeletonTables(schedule: Schedule): XerTables {
  const { projectId, projectCode, projectName, currencyCode } = schedule;
  const nextWbsId = xerRowCounter(
    schedule.wbs.map(({ id }) => ({ id })),
    'id',
  );
  const root: WbsNode = { id: nextWbsId(), parentId: null, code: projectCode, name: projectName, seq: 0 };
  return {
    [headerTable]: [headerRow(currencyCode)],
    CALENDAR: [],
    PROJECT: [
      {
        proj_id: projectId,
        proj_short_name: projectCode,
        clndr_id: '',
        last_recalc_date: '',
        plan_start_date: '',
        ...usualTexts.PROJECT,
        ...criticalFields(schedule),
      },
    ],
    // Stated in any case: without them P6 takes its own defaults, which are not those used here.
    SCHEDOPTIONS: [{ schedoptions_id: '1', ...scheduleOptionsRow(schedule) }],
    PROJWBS: [
      {
        wbs_id: root.id,
        proj_id: projectId,
        ...wbsPlace(root, ''),
        proj_node_flag: 'Y',
        status_code: encoded(wbsStatuses, 'active') ?? '',
        orig_cost: '0',
        ...usualTexts.PROJWBS,
      },
    ],
    TASK: [],
    TASKPRED: [],
  };
}

/** Writes all but the activities and their links. New tables follow each other in the order of these steps. */
function* mergeScheduleIntoXer(work: XerExport): Steps {
  const [ofAssignments, ofCodes, ofFields] = stages([2, 1, 1]);
  writeProject(work);
  writeScheduleOptions(work.tables, work.schedule, work.asRead);
  writeObs(work);
  writeRoles(work);
  writeShifts(work);
  writeCurves(work);
  writeCostAccounts(work);
  writeResources(work);
  yield* ofAssignments(writeAssignments(work));
  yield* ofCodes(writeActivityCodes(work));
  yield* ofFields(writeUserFields(work));
  writeSteps(work);
  writeNotebooks(work);
  writeProjectCodes(work);
  writeExpenses(work);
  writeBudgetChanges(work);
  writeFunding(work);
  writeSpendingPlan(work);
  writeWbs(work);
  removeSharedRecords(work);
}

function writeCalendars(work: XerExport): void {
  const lacksDefault = rowsOf(work.tables, 'CALENDAR').length === 0;
  const calendars = listRows(work, 'calendars');
  upsertXerRows(work.tables, {
    ...calendars,
    now: withoutInherited(calendars.now, work.asRead),
    asRead: withoutInherited(calendars.asRead, work.asRead),
    fields: (calendar, old) =>
      old
        ? {
            clndr_name: calendar.name,
            day_hr_cnt: formatXerHours(hoursPerDay(calendar)),
            clndr_data: updateP6CalendarData(old.clndr_data ?? '', calendar, ownCalendar(old)),
          }
        : newCalendarFields(calendar, lacksDefault && calendar.id === work.schedule.defaultCalendarId),
  });
}

function newCalendarFields(calendar: WorkCalendar, isDefault: boolean): XerRow {
  const hours = (days: number) => formatXerHours(days * hoursPerDay(calendar));
  return {
    default_flag: formatXerFlag(isDefault),
    clndr_name: calendar.name,
    proj_id: '',
    base_clndr_id: '',
    last_chng_date: '',
    clndr_type: 'CA_Base',
    day_hr_cnt: hours(1),
    week_hr_cnt: hours(5),
    month_hr_cnt: hours(21),
    year_hr_cnt: hours(250),
    rsrc_private: 'N',
    clndr_data: writeP6CalendarData(calendar),
  };
}

function writeProject({ tables, schedule, asRead, ids }: XerExport): void {
  // A project of P6 always has a calendar, a data date and a planned start, so these are never cleared.
  const projectFields = (project: Schedule): XerRow => ({
    proj_short_name: project.projectCode,
    clndr_id: ids.calendars(project.defaultCalendarId) || ids.calendars(asRead.defaultCalendarId),
    last_recalc_date: formatXerDate(project.dataDate ?? asRead.dataDate),
    strgy_priority_num: formatXerAmount(project.strategicPriority),
    ...criticalFields(project),
    plan_start_date: formatXerDate(project.plannedStart ?? asRead.plannedStart),
    plan_end_date: formatXerDate(project.mustFinishBy),
    anticip_start_date: formatXerDate(project.anticipatedStart),
    anticip_end_date: formatXerDate(project.anticipatedFinish),
  });
  tables.PROJECT = tables.PROJECT.map((row) =>
    row.proj_id === schedule.projectId ? mergeXerRow(row, projectFields(schedule), projectFields(asRead)) : row,
  );

  const root = rootWbs(asRead.sourceXer!, schedule.projectId);
  const rootFields = ({ projectName, projectStatus, obsId, originalBudget }: Schedule): XerRow => ({
    wbs_name: projectName,
    status_code: encoded(wbsStatuses, projectStatus) ?? root?.status_code ?? '',
    obs_id: ids.obs(obsId),
    orig_cost: formatXerAmount(originalBudget),
  });
  tables.PROJWBS = rowsOf(tables, 'PROJWBS').map((row) =>
    row === root ? mergeXerRow(row, rootFields(schedule), rootFields(asRead)) : row,
  );
}

function writeObs(work: XerExport): void {
  const { tables, schedule, ids } = work;
  const nodes = listRows(work, 'obs');
  upsertXerRows(tables, {
    ...nodes,
    fields: ({ parentId, name, description }, old) => ({
      parent_obs_id: ids.obs(parentId),
      obs_name: name,
      obs_descr: descriptionHtml(description, name, old && { html: old.obs_descr, name: old.obs_name }),
    }),
    defaults: { seq_num: '0' },
  });
  const gone = goneIds(nodes);
  if (gone.size === 0) return;
  // What P6 watches for the project falls to whoever answers for all of it.
  for (const table of ['PROJISSU', 'PROJTHRS', 'PROJRISK']) {
    tables[table] = rowsOf(tables, table).map((row) =>
      row.proj_id === schedule.projectId && gone.has(row.obs_id) ? { ...row, obs_id: ids.obs(schedule.obsId) } : row,
    );
  }
}

/** Comes last, as it takes along the rows of other tables that name a node that is gone. */
function writeWbs(work: XerExport): void {
  const { tables, schedule, ids } = work;
  // P6 takes only whole numbers for the order of siblings.
  const nodes = { ...listRows(work, 'wbs'), now: withWholePlaces(schedule.wbs) };
  replaceXerRows(tables, {
    ...nodes,
    fields: (node, old) => ({
      ...wbsPlace(node, ids.wbs(node.parentId)),
      // Whoever answers for the node above is named in a new one too, and no budget is one of 0.
      obs_id: ids.obs(old ? node.obsId : responsibleObs(schedule, node.id)),
      orig_cost: formatXerAmount(node.originalBudget ?? (old ? undefined : 0)),
      // Projects that were stored before these were read lack them. A cleared date is null.
      status_code: encoded(wbsStatuses, node.status) ?? old?.status_code ?? 'WS_Open',
      anticip_start_date: dateOr(old?.anticip_start_date, node.anticipatedStart),
      anticip_end_date: dateOr(old?.anticip_end_date, node.anticipatedFinish),
    }),
    defaults: { proj_id: schedule.projectId, proj_node_flag: 'N', ...usualTexts.PROJWBS },
  });

  const gone = goneIds(nodes);
  if (gone.size === 0) return;
  removeRecords(tables, 'PROJWBS', 'wbs_id', gone);
  // Money that was planned for such a node stays with the project, as do its issues and thresholds.
  for (const table of ['BUDGCHNG', 'WBSBUDG', 'PROJISSU', 'PROJTHRS']) {
    tables[table] = rowsOf(tables, table).map((row) =>
      gone.has(row.wbs_id) ? { ...row, wbs_id: ids.wbs(null) } : row,
    );
  }
}

function dateOr(text = '', date: Time | null | undefined): string {
  return date === undefined ? text : formatXerDate(date);
}

function wbsPlace({ code, name, seq }: WbsNode, parentId: string): XerRow {
  return { parent_wbs_id: parentId, wbs_short_name: code, wbs_name: name, seq_num: formatXerAmount(seq) };
}
