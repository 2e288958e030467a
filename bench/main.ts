import { scheduleProject } from '../src/core/engine/schedule-project';
import { makeLargeProject } from './large-project';
import { compare } from './measure';

const project = makeLargeProject(50_000);

compare({
  name: 'schedule 50,000 activities / JSON.stringify',
  goal: 1,
  subject: () => scheduleProject({ ...project, dataDate: project.dataDate! + 86_400_000 }),
  yardstick: () => JSON.stringify(project),
});
