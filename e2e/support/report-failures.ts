// Set-up for every file with windows.
import { afterEach } from 'vitest';
import { stateAfter } from './evidence';

afterEach(async ({ task }) => {
  if (task.result?.state !== 'fail') return;
  // A second error of the test, since only errors are repeated at the end of the output.
  const state = await stateAfter(task.result.errors?.map(({ message }) => message) ?? []);
  if (state) throw state;
});
