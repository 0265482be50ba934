/*
 * Checks that `unwrap` returns data, throws failures with their details, and logs repeats more
 * quietly. The real logger and the real failure log run underneath, with spies on the logger and
 * on the breadcrumbs. The failure log lives as long as the module and isn't reset between tests,
 * so each test needs a channel or message of its own; a reused pair would count as a repeat.
 */
import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import type { IpcResponse } from '@shared/core/ipc-response';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { dlog } from '../data-logger';
import * as telemetry from '../telemetry';
import { IpcError } from './ipc-error';
import { unwrap } from './unwrap';

const errors = vi.spyOn(dlog, 'error');
const warnings = vi.spyOn(dlog, 'warn');
const breadcrumbs = vi.spyOn(telemetry, 'addBreadcrumb');

const failureOf = (response: IpcResponse, channel?: string): unknown => {
  try {
    unwrap(response, channel);
  } catch (error) {
    return error;
  }
  // Reached only if `unwrap` returned, which would otherwise pass for a thrown `undefined`.
  throw new Error('nothing was thrown');
};

beforeEach(() => {
  // The failure log reads `Date.now()`, so the clock has to be under the test's control.
  vi.useFakeTimers();
  for (const level of ['log', 'warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation(() => undefined);
  }
});
afterEach(() => {
  vi.useRealTimers();
  // Clears the recorded calls, which the counts below depend on, but leaves the spies in place.
  vi.clearAllMocks();
});

it('returns the data of a success, even when empty', () => {
  const data = { id: 'a' };
  expect(unwrap({ success: true, data })).toBe(data);
  expect(unwrap({ success: true })).toBeUndefined();
});

it('throws a failure with all its details', () => {
  const refused = {
    success: false,
    error: 'Taken',
    code: 'TAKEN',
    status: 409,
    details: { a: 1 },
  } as const;
  const error = failureOf(refused, 'groups');
  expect(error).toBeInstanceOf(IpcError);
  expect(error).toMatchObject({ message: 'Taken', code: 'TAKEN', status: 409, details: { a: 1 } });
  expect(breadcrumbs).toHaveBeenCalledWith({
    category: 'ipc',
    level: 'error',
    message: 'IPC failure on groups',
    data: { channel: 'groups', code: 'TAKEN', status: 409 },
  });
  // A missing and an empty message both get the substitute text.
  for (const silent of [{ success: false }, { success: false, error: '' }] as const) {
    expect(failureOf(silent)).toMatchObject({ message: 'Unknown IPC error' });
  }
});

describe('repeats of one failure', () => {
  const fail = (error: string) => failureOf({ success: false, error }, 'roster');

  it('go out as warnings until a report is due again, and are counted then', () => {
    fail('offline');
    fail('offline');
    fail('offline');
    expect(errors).toHaveBeenCalledTimes(1);
    expect(warnings).toHaveBeenLastCalledWith('[IPC:unwrap]', 'failure (repeat)', {
      channel: 'roster',
      error: 'offline',
      occurrence: 3,
    });
    // Exactly the length of the window, which is enough because the comparison is `>=`. The first
    // failure was reported and the next two were held back, so the fourth reports
    // `repeatsSinceLastReport: 2`.
    vi.advanceTimersByTime(5 * 60_000);
    fail('offline');
    expect(errors).toHaveBeenLastCalledWith(
      '[IPC:unwrap]',
      'failure',
      expect.objectContaining({ repeatsSinceLastReport: 2 }),
    );
  });

  // Channel and message together form the key, so two messages on `roster` are two failures, each
  // reported as an error.
  it('hold back no other failure', () => {
    fail('refused');
    fail('broken');
    expect(errors).toHaveBeenCalledTimes(2);
  });
});

it("doesn't treat a superseded query as a failure", () => {
  const response = {
    success: false,
    code: 'ANALYTICS_READ_SUPERSEDED',
    details: { reason: 'inputs' },
  } as const;
  const error = failureOf(response, 'tasks');
  expect(error).toBeInstanceOf(AnalyticsReadSupersededError);
  expect(error).toMatchObject({ reason: 'inputs', retryable: true });
  // A superseded read is thrown before any logging, so it leaves neither a log line nor a
  // breadcrumb.
  expect([...errors.mock.calls, ...warnings.mock.calls, ...breadcrumbs.mock.calls]).toEqual([]);
});
