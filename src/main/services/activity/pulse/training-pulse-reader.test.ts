/*
 * Runs the reader against a request function that answers from two fixtures: a URL ending in
 * `settings` gets the settings, any other the detail. Tests override single fields, the status of
 * the detail or the account, and then look at the track, the point or the error that comes out. No
 * network or timer takes part.
 */
import { expect, it } from 'vitest';
import { PulseReadSuperseded, TrainingPulseReader } from './training-pulse-reader';

const protocol = 'training-pulse-v1';
const started_at = '2026-08-10T09:00:00Z';
const fromMs = Date.parse(started_at);
/**
 * The window is one minute long, so the fixture's points at 0 and 60 seconds lie exactly on its
 * two ends.
 */
const args = { clientUserId: 'client', sessionId: 'session', fromMs, toMs: fromMs + 60_000 };
const account = {
  actor: 'a',
  company: 'c',
  generation: '1',
  baseUrl: 'http://localhost/api/v1',
};

const SETTINGS = {
  protocol,
  automatic_prefetch: false,
  valid_until: '2999-01-01T00:00:00Z',
  detail_read_allowed: true,
};
/**
 * Answers both the series and the point route, which is why it has `points` as well as `point`.
 */
const DETAIL = {
  protocol,
  session_id: 'session',
  detail_state: 'available',
  started_at,
  withheld: false,
  truncated: false,
  points: [
    { t: 0, bpm: 90 },
    { t: 60, bpm: 300 },
  ],
  point: { measured_at: started_at, bpm: 90 },
};

const readerOf = (settings = {}, detail = {}, status = 200, context = () => account) =>
  new TrainingPulseReader(context, async (url) =>
    String(url).endsWith('settings')
      ? Response.json({ ...SETTINGS, ...settings })
      : Response.json({ ...DETAIL, ...detail }, { status }),
  );

// A point at 61 s lies one second outside the window, so the curve is available yet nothing of it
// is present. Reversed points, expired settings and prefetch switched on each fail a schema, which
// ends as `unavailable`.
it.each([
  ['present available', {}, {}],
  ['withheld withheld', { detail_read_allowed: false }, {}],
  ['withheld withheld', {}, { withheld: true }],
  ['none not_recorded', {}, { detail_state: 'not_recorded' }],
  ['none available', {}, { points: [{ t: 61, bpm: 90 }] }],
  ['unknown unavailable', { valid_until: started_at }, {}],
  ['unknown unavailable', { automatic_prefetch: true }, {}],
  ['unknown unavailable', {}, { session_id: 'other' }],
  ['unknown unavailable', {}, { points: DETAIL.points.toReversed() }],
])('reads %s from %j and %j', async (expected, settings, detail) => {
  const { availability, detailState } = await readerOf(settings, detail).read(args);
  expect(`${availability} ${detailState}`).toBe(expected);
});

it('gives no curve for an oversized response, another viewer or a changed account', async () => {
  let generation = 0;
  // The padding exceeds the limit of 524,288 bytes. In the last case each look at the account
  // gives a new generation, so the one captured at the start no longer matches after the download.
  const tracks = await Promise.all([
    readerOf({}, { padding: ' '.repeat(600_000) }).read(args),
    readerOf().read({ ...args, viewerUserId: 'b' }),
    readerOf({}, {}, 200, () => ({ ...account, generation: String(++generation) })).read(args),
  ]);
  expect(tracks.map((track) => track.availability)).toEqual(['unknown', 'unknown', 'unknown']);
});

it('fails on a refusal instead of showing an empty curve', () =>
  expect(readerOf({}, {}, 403).read(args)).rejects.toThrow('Pulse transport unavailable'));

it('lets a point supersede only the previous point, and accepts one within 30 seconds', async () => {
  const reader = readerOf();
  // All four start before any answer is in. The second point aborts the first; the two series have
  // names of their own and both finish.
  const reads = [
    reader.read(args),
    reader.read({ ...args, sessionId: 'another' }),
    reader.point(args, fromMs),
    reader.point(args, fromMs + 30_000),
  ];
  expect(await Promise.allSettled(reads)).toMatchObject([
    { value: { availability: 'present' } },
    { status: 'fulfilled' },
    { reason: expect.any(PulseReadSuperseded) },
    { value: { bpm: 90 } },
  ]);
  // The fixture's reading is at `fromMs`, so 30,000 ms away is still near and 30,001 ms is not.
  expect(await reader.point(args, fromMs + 30_001)).toBeNull();
});
