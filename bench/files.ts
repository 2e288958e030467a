import { SaxesParser } from 'saxes';
import { resultOf } from '../src/basics/steps';
import { dayMs } from '../src/basics/time';
import { scheduleProject } from '../src/core/engine/schedule-project';
import { dashboardTemplates } from '../src/core/reports/dashboard/templates';
import type { Schedule } from '../src/core/schedule/schedule';
import { readMspXml } from '../src/interchange/mspdi/read-schedule';
import { writeMspXml } from '../src/interchange/mspdi/write-schedule';
import { buildWorkbook } from '../src/interchange/sheets/report-workbook';
import { readXerText } from '../src/interchange/xer/read-schedule';
import { decodeXerBytes } from '../src/interchange/xer/tables';
import { exportXer } from '../src/interchange/xer/write-schedule';
import { makeLargeXer } from './large-xer';
import { compare, type Figures, type Subject } from './measure';
import { largeProject, resourcedProject, schedulingRun } from './projects';

/** Reading and writing the files of a large project. */
export const fileSubjects: Subject[] = [
  {
    name: 'reading an XER file / JSON.parse of its tables',
    goal: 1.5,
    measure: () => measureXerReading(largeProject()),
  },
  {
    name: 'writing an XER file / JSON.stringify of its tables',
    goal: 3,
    measure: () => measureXerWriting(resourcedProject()),
  },
  {
    name: 'reading Microsoft Project XML / a bare pass of the parser',
    goal: 3,
    measure: () => measureXmlReading(resourcedProject()),
  },
  {
    name: 'writing the report workbook / scheduling run',
    goal: 12,
    measure: () => measureWorkbook(resourcedProject()),
  },
];

function measureXerReading(schedule: Schedule): Figures {
  const { tables, text } = makeLargeXer(schedule);
  const bytes = new TextEncoder().encode(text);
  const json = JSON.stringify(tables);
  return compare({
    subject: () => readXerText(decodeXerBytes(bytes)),
    yardstick: () => JSON.parse(json),
    rounds: 5,
  });
}

/** As planners do it: the project was read from a file and scheduled to a later data date. */
function measureXerWriting(project: Schedule): Figures {
  const read = readXerText(makeLargeXer(project).text);
  const { schedule } = scheduleProject({ ...read, dataDate: read.dataDate! + 7 * dayMs });
  return compare({
    // A copy, so that nothing remembered from the round before helps.
    subject: () =>
      exportXer({ ...schedule, activities: [...schedule.activities], assignments: [...schedule.assignments] }),
    yardstick: () => JSON.stringify(schedule.sourceXer),
    rounds: 5,
  });
}

function measureXmlReading(schedule: Schedule): Figures {
  const text = new TextDecoder().decode(new TextEncoder().encode(writeMspXml(schedule)));
  return compare({
    subject: () => readMspXml(text),
    yardstick: () => new SaxesParser().write(text).close(),
    rounds: 3,
  });
}

/** With every figure worked out anew, and some 60,000 rows. */
function measureWorkbook(schedule: Schedule): Figures {
  const dashboard = dashboardTemplates[0].make(null);
  return compare({
    subject: () => {
      const copy = { ...schedule, activities: [...schedule.activities], assignments: [...schedule.assignments] };
      resultOf(buildWorkbook(copy, { dashboard }, () => {}));
    },
    yardstick: () => schedulingRun(schedule),
    rounds: 5,
  });
}
