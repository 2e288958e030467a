import type { P6Connection } from '../../../src/interchange/team/connections';
import { takeSteps } from '../check-steps';
import type { P6Source } from '../source';

/** The database of a P6 Professional. */
export function databaseSource(_connection: P6Connection): P6Source {
  const refuse = async () => {
    throw new Error('This Vantrel Server cannot read P6 databases yet.');
  };
  return {
    check: () => takeSteps([{ id: 'reach', label: 'Database', run: refuse }]),
    listProjects: refuse,
    readProject: refuse,
  };
}
