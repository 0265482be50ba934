/*
 * Runs analytics jobs and presets through the HTTP interface of a demo server that all tests
 * share. The clock is held still and moves only when a step asks for it, so a job can be caught in
 * each of its states. Results are read back as a trainer would get them, after consent and company
 * limits have been applied. Rows written by one test stay there for the next.
 */
import { readCorrelationResult, readTrendResult } from '@shared/analytics/job-results';
import { STATIC_METRICS } from '@shared/metrics/static-metrics';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { TestClient } from '../testing/client';
import { SYSTEM_PRESETS } from './system-presets';

const JOBS = '/api/v1/analytics/jobs';
const PRESETS = '/api/v1/analytics/presets';

let server: DemoServer;
let trainer: TestClient;
let now: number;

beforeAll(async () => {
  server = await startDemoServer({ size: 'company' });
  trainer = await TestClient.signIn(server, server.account('trainer'));
  // The time has to be read before the spy replaces the method, since the replacement returns this
  // variable.
  now = server.clock.now();
  vi.spyOn(server.clock, 'now').mockImplementation(() => now);
});
afterAll(() => server.close());

const idOf = (name: string) =>
  server.database.find('profiles', (row) => row.full_name === name)[0]?.id;
const read = async (id: string) => JSON.parse((await trainer.get(`${JOBS}/${id}`)).text).job;

async function submit(name: string, jobType: string, config: object): Promise<string> {
  const response = await trainer.send('POST', JOBS, { clientId: idOf(name), jobType, config });
  return JSON.parse(response.text).job.id;
}

/**
 * Moves the clock on by three seconds, for every job on the server, and then reads this one.
 */
async function step(id: string) {
  now += 3000;
  return read(id);
}

/**
 * A job is running after the first step and has ended after the second, so the outcome takes six
 * seconds of the held clock.
 */
async function run(name: string, jobType: string, config: object) {
  const id = await submit(name, jobType, config);
  expect((await step(id)).status).toBe('running');
  return step(id);
}

test('every system preset finds something in a full history', async () => {
  for (const { name, type, config } of SYSTEM_PRESETS) {
    const { result } = await run('Felix Seidel', type, config);
    // Correlation jobs are not expected to carry series, nor trend jobs correlations; any other
    // type must have both. The name is passed along so that a failure tells which preset it was.
    if (type !== 'correlation')
      expect(result.series, name).toHaveLength(Object(config.metricKeys).length);
    if (type !== 'trend') expect(result.correlations, name).not.toBeNull();
  }
});

test('every workout metric that a preset can name has a series', async () => {
  // The list comes from the catalogue, so a workout metric added there without a source of values
  // fails here. The comparison checks the order too.
  const metricKeys = STATIC_METRICS.map(({ key }) => key).filter((key) => /^workout\./.test(key));
  const { result } = await run('Felix Seidel', 'trend', { metricKeys, rangeDays: 90 });
  expect(readTrendResult(result).series.map(({ metricKey }) => metricKey)).toEqual(metricKeys);
});

test('a correlation names the leading metric first, and goes when its consent does', async () => {
  // Mood is named first on purpose: the result must put sleep first, because it leads by a day.
  const config = { metricKeys: ['health.mood', 'health.sleep_hours'], rangeDays: 90 };
  const { id, result } = await run('Aylin Krämer', 'dashboard', config);
  expect(readCorrelationResult(result)).toMatchObject({
    correlations: [{ metricKeyA: 'health.sleep_hours', lagDays: 1, confidence: 'high' }],
    insights: [{ key: 'generic', variant: 'positive' }],
  });

  const [consent] = server.database.find(
    'health_data_consent',
    (row) => row.user_id === idOf('Aylin Krämer') && row.category === 'sleep',
  );
  server.database.write('health_data_consent', {
    id: consent?.id,
    revoked_at: server.clock.instant(),
  });
  // The same finished job is read again, without a new run. Revoking the consent for sleep must
  // take that series out of it and, as one metric alone cannot correlate, the correlations too.
  const later = (await read(id)).result;
  expect(later).toMatchObject({ correlations: null, insights: null });
  expect(readTrendResult(later).series).toMatchObject([{ metricKey: 'health.mood' }]);
});

test('only a queued job can be cancelled, and a bad configuration fails the job', async () => {
  // Both jobs are submitted before the clock moves. The step that reads the first also sets the
  // second running, which is why cancelling that one gives 409.
  const [first, second] = [
    await submit('Felix Seidel', 'trend', {}),
    await submit('Felix Seidel', 'trend', {}),
  ];
  await trainer.send('DELETE', `${JOBS}/${first}`);
  expect((await step(first)).status).toBe('cancelled');
  expect((await trainer.send('DELETE', `${JOBS}/${second}`)).status).toBe(409);
  // The empty configuration was accepted on submission; the missing metricKeys show only when the
  // job ends.
  expect(await step(second)).toMatchObject({
    status: 'failed',
    errorMessage: expect.stringContaining('metricKeys'),
  });
});

test("a trainer reaches neither another company's client nor the company's presets", async () => {
  // This profile is tied to no company, so the trainer gets 404 for it, as if it did not exist.
  const clientId = server.database.write('profiles', { full_name: 'Stranger' }).id;
  const preset = { name: 'Mine', type: 'trend', config: {} };
  const responses = [
    await trainer.send('POST', JOBS, { clientId, jobType: 'trend', config: {} }),
    await trainer.send('POST', PRESETS, { ...preset, scope: 'company' }),
    await trainer.send('DELETE', `${PRESETS}/${SYSTEM_PRESETS[0]?.id}`),
    await trainer.send('POST', PRESETS, preset),
  ];
  // In order: a stranger's job, a preset for the company, deleting a system preset, and a preset
  // of the trainer's own.
  expect(responses.map(({ status }) => status)).toEqual([404, 403, 403, 201]);
  // A preset saved without a scope belongs to the trainer alone, so even the owner must not see it
  // listed.
  const owner = await TestClient.signIn(server, server.account('owner'));
  expect((await owner.get(PRESETS)).text).not.toContain('Mine');
});
