/*
 * Lays odd values over a small valid observation and checks what is left of them, then checks
 * which reason a code and a status lead to.
 */
import { expect, it } from 'vitest';
import { diagnosticReason } from '../../sdk/offline/observations';
import { sanitizeObservation } from './sanitize-observation';

const ROW = '3f2c1a9e-0000-4000-8000-000000000001';
const sanitized = (input: object) =>
  sanitizeObservation({ resource: 'workouts', stage: 'queued', ...input }, 'id', new Date(0));

it.each([{ resource: 'client_notes' }, { stage: 'Knee pain' }])('drops %o whole', (input) => {
  expect(sanitized(input)).toBeNull();
});

// Each expectation names just what differs from the plain observation, so a field that slips
// through fails the case. The values sit at the edges: a revision of 49 characters is one too
// long, and 12.5 ms rounds to 13.
it.each([
  [{ reason: 'Knee pain', content: 'Knee pain', notice_key: 'Knee pain' }, {}],
  [{ object_id: 'Aylin', revision: 'Knee', mutation_id: 'A'.repeat(64) }, {}],
  [{ attempts: 2.5, http_status: 600, duration_ms: -1, revision: '1'.repeat(49) }, {}],
  [{ resource: 'other', object_id: ROW }, { resource: 'other' }],
  [
    { object_id: ROW, attempts: 1e9, http_status: 599, duration_ms: 12.5 },
    { object_id: ROW, attempts: 1e8, http_status: 599, duration_ms: 13 },
  ],
  [{ dismissed_at: '2026-03-01T12:00:00+02:00' }, { dismissed_at: '2026-03-01T10:00:00.000Z' }],
])('keeps of %o only %o', (input, kept) => {
  expect(sanitized(input)).toEqual({ ...sanitized({}), ...kept });
});

// Neither side wins every time: with status 500, `permission_denied` stays a rejection while
// `validation_error` gives way to the server error.
it.each([
  ['conflict_not_found', 409, 'conflict'],
  ['validation_error', 500, 'server'],
  ['permission_denied', 500, 'rejected'],
  ['23503', undefined, 'dependency'],
  [undefined, 429, 'backoff'],
  [undefined, undefined, 'unknown'],
])('describes the code %s with status %s as %s', (code, status, reason) => {
  expect(diagnosticReason(code, status)).toBe(reason);
});
