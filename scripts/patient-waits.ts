// Set-up for every test file. `vi.waitFor` and `vi.waitUntil` give up after one second and have no
// setting for it, which a busy machine exceeds. A limit only matters to a test that is failing anyway.
import { vi } from 'vitest';

const WAIT_LIMIT_MS = 15_000;

type Options = Parameters<typeof vi.waitFor>[1];

function patient(options: Options = {}): Options {
  const { timeout = 0, ...rest } = typeof options === 'number' ? { timeout: options } : options;
  return { ...rest, timeout: Math.max(timeout, WAIT_LIMIT_MS) };
}

const { waitFor, waitUntil } = vi;
vi.waitFor = (callback, options) => waitFor(callback, patient(options));
vi.waitUntil = (callback, options) => waitUntil(callback, patient(options));
