import 'fake-indexeddb/auto';
import { makeId } from '../basics/ids';
import { browserBackend } from './browser-backend';
import { describeContract } from './contract.fixture';

describeContract('the database of the browser', async () => {
  const name = makeId('test');
  return [browserBackend(name), browserBackend(name)];
});
