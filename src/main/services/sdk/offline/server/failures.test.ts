/*
 * Checks how errors of a push are sorted. Table-driven cases cover which refusals lose a write for
 * good and which kind and delay a failed request gets; single tests cover rejected tokens and
 * requests that surely changed nothing.
 */
import { expect, it } from 'vitest';
import { classifySyncFailure, isAuthFailure, isTerminalError, leftNoTrace } from './failures';

/**
 * The code alone is not final. The constraint's name in the message makes it so, in either case of
 * letters, and only for kb_assignments.
 */
const twice = { code: '23505', message: 'Key KB_ASSIGNMENTS_course_id_assigned_to_key' };

it.each([
  ['client_notes', { code: 'conflict_version_mismatch' }, true],
  ['client_notes', { code: 'missing_required_field' }, true],
  ['kb_assignments', twice, true],
  ['client_notes', twice, false],
  ['client_notes', { code: 'unknown_error' }, false],
  ['client_notes', { code: '' }, false],
  ['client_notes', undefined, false],
])('%s %o is lost for good: %s', (table, error, terminal) => {
  expect(isTerminalError(table, error)).toBe(terminal);
});

it.each([
  [new Error('Sync failed (status 429)'), 'rate_limited', null],
  [{ status: 429, retryAfterMs: 5000 }, 'rate_limited', 5000],
  [new Error('Sync failed (status 404)'), 'route_missing', null],
  [{ status: 503, retryAfterMs: -1 }, 'server_fault', null],
  [Object.assign(new TypeError('fetch failed')), 'transport', null],
  ['anything', 'other', null],
])('files %o as %s', (error, kind, retryAfterMs) => {
  expect(classifySyncFailure(error)).toEqual({ kind, retryAfterMs });
});

it('recognises a rejected token by status or by the end of the message', () => {
  expect([{ status: 401 }, new Error('Metadata fetch failed: 401')].every(isAuthFailure)).toBe(
    true,
  );
  // A status of 403 settles the first without a look at its message, and the second has 401 in the
  // middle, not after a colon at the end.
  expect([{ status: 403 }, new Error('row 401 is broken')].some(isAuthFailure)).toBe(false);
});

it('distinguishes requests that changed nothing from those that may have', () => {
  const refused = Object.assign(new TypeError('fetch failed'), { cause: { code: 'ECONNREFUSED' } });
  const unreachable = Object.assign(new TypeError('fetch failed'), {
    cause: { code: 'UND_ERR_CONNECT_TIMEOUT' },
  });
  // A reset can hit a connection that has already carried the request.
  const cutOff = Object.assign(new TypeError('fetch failed'), { cause: { code: 'ECONNRESET' } });
  expect([refused, unreachable, { status: 429 }].every(leftNoTrace)).toBe(true);
  expect([cutOff, { status: 500 }, { status: 408 }].some(leftNoTrace)).toBe(false);
});
