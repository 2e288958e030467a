import { expect, it } from 'vitest';
import { takeSteps } from './check-steps';
import { P6Failure } from './failure';

it('lists what stands in the way to P6, but not a fault of our own', async () => {
  const failing = (error: Error) => [
    { id: 'one', label: 'One', run: () => Promise.reject(error) },
    { id: 'two', label: 'Two', run: async () => 'Never reached.' },
  ];
  expect(await takeSteps(failing(new P6Failure('P6 is away.', 'Wake it.')))).toEqual({
    ok: false,
    summary: 'One: P6 is away.',
    steps: [
      { id: 'one', status: 'fail', label: 'One', detail: 'P6 is away.', hint: 'Wake it.' },
      { id: 'two', status: 'skip', label: 'Two', detail: 'Not tried.' },
    ],
  });
  await expect(takeSteps(failing(new TypeError('undefined is not a function')))).rejects.toThrow(TypeError);
});
