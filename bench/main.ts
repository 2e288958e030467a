/*
 * Runs the benchmarks and prints a line for each. Words on the command line narrow the choice to
 * subjects with that text in their names; if nothing matches, the names are listed instead.
 */
import { detailSubjects } from './activity-details';
import { tableSubjects } from './activity-table';
import { analysisSubjects } from './analysis';
import { companySubjects } from './company';
import { computationSubjects } from './computations';
import { displaySubjects } from './displays';
import { editSubject } from './edits';
import { fileSubjects } from './files';
import { historySubject } from './history';
import { ifcSubjects } from './ifc';
import { linkSubjects } from './links';
import { diagramSubjects } from './logic-diagram';
import { report } from './measure';
import { modelMemorySubjects } from './model-memory';
import { planningSubjects } from './planning';
import { quantitySubject } from './quantities';
import { reportSubjects } from './reports';
import { scrollingSubject } from './scrolling';
import { sequenceSubjects } from './sequence';
import { stallSubjects } from './stalls';
import { storageSubjects } from './storage';
import { taskSheetSubjects } from './task-sheet';
import { taskViewSubjects } from './task-views';
import { viewerSubjects } from './viewer';

/**
 * The report follows this order. Modules export either one subject or a list, and lists have to be
 * spread.
 */
const subjects = [
  historySubject,
  ...computationSubjects,
  editSubject,
  ...linkSubjects,
  ...fileSubjects,
  ...stallSubjects,
  ...storageSubjects,
  ...companySubjects,
  scrollingSubject,
  ...sequenceSubjects,
  ...ifcSubjects,
  ...modelMemorySubjects,
  ...tableSubjects,
  ...taskSheetSubjects,
  ...taskViewSubjects,
  ...detailSubjects,
  ...displaySubjects,
  quantitySubject,
  ...analysisSubjects,
  ...diagramSubjects,
  ...planningSubjects,
  ...reportSubjects,
  ...viewerSubjects,
];

/**
 * The first two arguments are the runtime and the script. Joining the rest lets a name with spaces
 * go without quotes, and with no argument the empty word matches every subject.
 */
const word = process.argv.slice(2).join(' ');
const wanted = subjects.filter(({ name }) => name.toLowerCase().includes(word.toLowerCase()));
if (wanted.length === 0) {
  console.log(
    [`No subject has "${word}" in its name. These are all:`, ...subjects.map(({ name }) => name)].join('\n  '),
  );
}
// One at a time, so that no two measurements compete for the machine.
for (const subject of wanted) await report(subject);
