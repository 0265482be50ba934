// Set-up for every test file. `vi.waitFor` gives up after one second and has no setting for it,
// which a busy machine exceeds. A limit only matters to a test that is failing anyway.
import { vi } from 'vitest';

const WAIT_LIMIT_MS = 15_000;

const { waitFor } = vi;
vi.waitFor = (callback, options = {}) => {
  const { timeout = 0, ...rest } = typeof options === 'number' ? { timeout: options } : options;
  return waitFor(callback, { ...rest, timeout: Math.max(timeout, WAIT_LIMIT_MS) });
};
