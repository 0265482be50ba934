/*
 * Runs the report channels from page request to server and mirror, in one started app with a
 * company-sized demo, signed in as the owner. The first group checks the exact HTTP requests, the
 * refusals made before sending and the way server errors are passed on. Two tests then follow a
 * job and a saved energy value, a further group feeds damaged lists to the list requests, and the
 * last one checks figures computed from the mirror. Faults and the request journal are cleared
 * before each test, but sign-in, caches and data carry over.
 */
import type { ArgsOf, RequestName } from '@main/testing/request-signature';
import { type RunningMain, runMain } from '@main/testing/running-main';
import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import type { BridgeMember } from '@shared/bridge/member';
import { memberNamed } from '@shared/bridge/member-names';
import { asRecord, isRecord } from '@shared/core/guards';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { afterAll, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { PORTFOLIO_ROLLUP_KINDS } from '../../analytics/rollups/rollup-service';

let app: RunningMain;
let companyId: string;

beforeAll(async () => {
  app = await runMain(undefined, { size: 'company' });
  await app.signIn('owner');
  companyId = app.server.companyId;
});
afterAll(() => app.release());
// The journal must start empty, because tests compare it as a whole, and a fault that was not used
// up must not hit the next test.
beforeEach(() => {
  app.server.faults.clear();
  app.server.journal.clear();
});

async function dataOf(channel: string, ...args: unknown[]) {
  const answer = await app.ask(channel, ...args);
  expect(answer).toMatchObject({ success: true });
  return asRecord(answer).data;
}

/**
 * Keeps only requests to the reporting routes, so other traffic of the app does not disturb the
 * comparison. Each becomes one line of method, target and body; `trim` removes the space left when
 * there is no body.
 */
const sent = () =>
  app.server.journal.requests
    .filter(({ target }) => /analytics\/|insights|energy|churn/.test(target))
    .map(({ method, target, body }) => `${method} ${target} ${body}`.trim());

/**
 * Given to the requests as the page's day, so the expected ranges do not depend on the clock.
 */
const TODAY = '2026-10-14';
/**
 * The id used is 'a/b'. Its slash must arrive encoded, or it would split the path into another
 * route.
 */
const CLIENT = '/api/v2/staff/clients/a%2Fb';
const GOALS = '/api/v1/analytics/staff/goals';

describe('a request to the server', () => {
  // The rows pin down how arguments become a query. The preset '4w' turns into 4 times 7, or 28,
  // days; a custom range without an end closes on the given day; `all_time: false` and a limit of
  // 0 are left out. A null basal value, by contrast, is sent as null, and the id of a preset stays
  // out of the body.
  it.each([
    [
      ['insights:staff-training', 'a/b', { preset: '4w' }, TODAY],
      `GET ${CLIENT}/insights/training?period=rolling&days=28`,
    ],
    [
      ['insights:staff-summary', 'a/b', { preset: 'custom', from: '2026-10-01' }, TODAY],
      `GET ${CLIENT}/insights/summary?period=custom&from=2026-10-01&to=${TODAY}`,
    ],
    [
      ['insights:staff-cross-domain', 'a/b', { preset: 'phase', phaseId: 'p' }, TODAY],
      `GET ${CLIENT}/insights/cross-domain?period=phase&phase_id=p`,
    ],
    [['activity:staff-energy', 'a/b'], `GET ${CLIENT}/activity-energy`],
    [
      ['activity:staff-basal', 'a/b', 'watch', null],
      `PUT ${CLIENT}/activity-energy/basal {"source_id":"watch","kcal_per_day":null}`,
    ],
    [['analytics:staff:goals:by-manager', { all_time: false }], `GET ${GOALS}/by-manager`],
    [
      ['analytics:staff:goals:by-trainer', { all_time: true }, 'm'],
      `GET ${GOALS}/by-trainer?all_time=true&manager_id=m`,
    ],
    [
      ['analytics:staff:goals:completion-events', undefined, { clientId: 'c' }, 0],
      `GET ${GOALS}/completion-events?client_id=c`,
    ],
    [
      ['analytics:staff:activity', { from: 'a', to: 'b', userId: 'u' }],
      'GET /api/v1/analytics/staff-activity?from=a&to=b&user_id=u',
    ],
    [
      ['analytics:presets:update', 'p', { presetId: 'p', name: 'Sleep' }],
      'PUT /api/v1/analytics/presets/p {"name":"Sleep"}',
    ],
  ] as const)('for %j', async ([channel, ...args], request) => {
    // The answer itself does not matter here, only what was sent for it.
    await app.ask(channel, ...args);
    // Compares the whole list, so a second request would fail the test too.
    expect(sent()).toEqual([request]);
  });

  // Values just outside the rules: 499.9 is below the limit of 500, a missing basal value is not
  // the same as null, and the month in 2026-1-05 has one digit.
  it.each([
    [['activity:staff-basal', 'a', 'watch', 499.9], 'Invalid parameters'],
    [['activity:staff-basal', 'a', 'watch'], 'Invalid parameters'],
    [['activity:staff-energy', 'a', '2026-1-05'], 'Invalid parameters'],
    [['insights:staff-behaviour', ''], 'userId is required'],
    [['analytics:get-job', null], 'jobId is required'],
    [
      ['analytics:presets:create', { name: 'Sleep', type: 'trend' }],
      'name, type, and config are required',
    ],
    [['analytics:presets:update', 'p', { description: 'x' }], 'name or config required'],
    [['analytics:staff:activity', { from: 'a' }], 'from and to are required'],
  ] as const)('is not sent for %j', async ([channel, ...args], error) => {
    expect(await app.ask(channel, ...args)).toMatchObject({ success: false, error });
    expect(sent()).toEqual([]);
  });

  // The server's usual error body, as opposed to the HTML that the other rows use.
  const refusal = { error: { message: 'No', code: 'DENIED', details: { role: 'owner' } } };
  // The full form of a passed-on refusal, with code and details beside message and status.
  const REPORTED = { error: 'No', status: 403, code: 'DENIED', details: { role: 'owner' } };
  const CHURN = [
    'GET /api/v1/predictions/churn/company/:id',
    'analytics:churn-predictions',
  ] as const;
  const ENERGY = [
    'GET /api/v2/staff/clients/:id/activity-energy',
    'activity:staff-energy',
  ] as const;
  // The two kinds of client differ. Activity energy renames the code to `errorCode`, drops the
  // details and reports an unreadable body by status alone, while the churn request quotes the
  // body after the status.
  it.each([
    [...CHURN, refusal, REPORTED],
    [...CHURN, '<html>', { error: 'API 403: <html>', status: 403 }],
    [...ENERGY, refusal, { error: 'No', status: 403, errorCode: 'DENIED' }],
    [...ENERGY, '<html>', { error: 'API 403', status: 403 }],
    ['GET /api/v1/analytics/jobs/:id', 'analytics:get-job', refusal, REPORTED],
  ] as const)('%s passes a refusal on', async (route, channel, body, failure) => {
    // Holds for the next request on this route, so it has to be set before asking.
    app.server.faults.next(route, { answer: { status: 403, body } });
    expect(await app.ask(channel, 'id')).toEqual({ success: false, ...failure });
  });

  // Each route answers 200 with an empty object. Reading that as an empty list would show the page
  // a company without entries instead of a fault.
  it.each([
    [CHURN[0], CHURN[1], 'id'],
    [`GET ${GOALS}/by-manager`, 'analytics:staff:goals:by-manager'],
    [`GET ${GOALS}/completion-events`, 'analytics:staff:goals:completion-events'],
    ['GET /api/v1/analytics/staff/managers', 'analytics:staff:managers', 30],
    ['GET /api/v1/analytics/staff-activity', 'analytics:staff:activity', { from: 'a', to: 'b' }],
  ] as const)(
    '%s fails without its list, which is not an empty one',
    async (route, channel, ...args) => {
      app.server.faults.next(route, { answer: { status: 200, body: {} } });
      expect(await app.ask(channel, ...args)).toMatchObject({ success: false });
    },
  );

  // Two ways of sending nothing useful: no body at all, and a body without the expected content.
  it.each([{ status: 204 }, { status: 200, body: {} }])(
    'fails without a payload, which no page could show: %j',
    async (answer) => {
      app.server.faults.next('GET /api/v2/staff/clients/:id/insights/recovery', { answer });
      expect(await app.ask('insights:staff-erholung', 'id', 90)).toEqual({
        success: false,
        error: 'Unexpected server response',
      });
    },
  );
});

it('follows a job on the server until it is completed, and again once it has expired', async () => {
  const job = { id: 'j', clientId: 'c', companyId, jobType: 'trend', paramsHash: 'h' };
  const completed = { ...job, status: 'completed', result: { series: null } };
  // Answers in the order they will be given: still running, completed but expired in 2020, and
  // completed without an expiry.
  const states = [
    { ...job, status: 'running' },
    { ...completed, expiresAt: '2020-01-01T00:00:00Z' },
    completed,
  ];
  // Each request takes one state away, so a fourth request would find none left.
  app.server.answers.set('GET /api/v1/analytics/jobs/:id', () => ({ job: states.shift() }));
  for (let round = 0; round < 3; round += 1) await dataOf('analytics:get-job', 'j');
  // The fourth question gets the third answer again.
  expect(await dataOf('analytics:get-job', 'j')).toEqual(completed);
  // Four questions but three requests: a running or expired job is asked for anew, a completed one
  // that has not expired is kept.
  expect(sent()).toHaveLength(3);
});

it("keeps a source's basal energy on the server", async () => {
  const [felix] = app.server.database.find('profiles', (row) => row.full_name === 'Felix Seidel');
  // Saving answers without data, so the value is checked by reading it back from the server.
  expect(await dataOf('activity:staff-basal', felix?.id, 'watch', 1800)).toBeNull();
  expect(await dataOf('activity:staff-energy', felix?.id)).toMatchObject({
    basal_kcal_by_source: { watch: 1800 },
  });
});

describe('a list of the server', () => {
  /** What careless writers leave after its own entries: each field null, one at a time. */
  function withOddEntries(list: unknown): unknown {
    // Values that are no list of records pass through unchanged, since there is no entry to
    // damage.
    if (!Array.isArray(list) || !isRecord(list[0])) return list;
    const [first] = list;
    // A list whose first entry is {id, status} gains four: null, {}, one with id null and one with
    // status null. The sound entries stay in front.
    return [...list, null, {}, ...Object.keys(first).map((name) => ({ ...first, [name]: null }))];
  }

  function receiveOddEntries(): void {
    // Taken before the stub is set; calling the global one inside the stub would never end.
    const send = globalThis.fetch;
    onTestFinished(() => void vi.unstubAllGlobals());
    vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
      const response = await send(...request);
      // Other kinds of content are handed on with their body unread.
      if (!response.headers.get('content-type')?.includes('json')) return response;
      const body = Object.entries(asRecord(await response.json()));
      // The body has been consumed by reading it, so a new response is built. Only lists directly
      // under the top level are damaged, not those nested deeper.
      return Response.json(
        Object.fromEntries(body.map(([name, value]) => [name, withOddEntries(value)])),
      );
    });
  }

  // Checks the arguments against the signature of the named request, which a plain array in the
  // table would not.
  const asked = <Name extends RequestName>(name: Name, ...args: ArgsOf<Name>) => ({ name, args });

  async function entriesOf({ name, args }: ReturnType<typeof asked>): Promise<readonly unknown[]> {
    const member: BridgeMember = memberNamed(name);
    const data = await dataOf(member.channel, ...args);
    // Takes the data itself if it is a list, otherwise the first list among its fields. Without
    // any it gives an empty list, which the test below rejects.
    return [data, ...Object.values(asRecord(data))].find((each) => Array.isArray(each)) ?? [];
  }

  // The samples here carry the fields that their readers need, so that they count as sound
  // entries.
  const job = { id: 'j', clientId: 'c', companyId: 'x', jobType: 'trend', status: 'running' };
  const decision = { id: 'd', rule_id: 'r', reference_key: 'max', from: 1, to: 2, status: 'open' };
  const instance = {
    id: 'i',
    template_id: 't',
    client_contract_id: 'c',
    revision: 1,
    status: 'draft',
    published_revision: null,
    start_date: '2026-03-02',
    source: sampleSource('t'),
    reference_values: {},
    updated_at: '2026-03-02T08:00:00Z',
  };
  const match = { client_id: 'c', value: 42 };
  /** Where the demo has none. */
  const REPLIES = {
    'GET /api/v1/analytics/jobs': { jobs: [job] },
    'GET /api/v2/staff/clients/:contractId/program-instances': { instances: [instance] },
    'GET /api/v2/staff/clients/:contractId/program-instances/:id/decisions': {
      decisions: [{ ...decision, created_at: '2026-03-02T08:00:00Z' }],
    },
    'GET /api/v2/staff/clients/by-custom-field': {
      matches: [match],
      field_definition_id: 'f',
      op: 'eq',
      value: '42',
    },
  } as const;
  const from = '2020-01-01';
  const ID = '10000000-0000-4000-a000-000000000001';

  // Functions rather than values, because the table is built before `beforeAll` has set `app` and
  // `companyId`.
  it.each([
    () => asked('listAlertRules'),
    () => asked('listAnalyticsPresets'),
    () => asked('listAnalyticsJobs'),
    () => asked('listStaffTrainers', 30),
    () => asked('compareStaffTrainers', 30),
    () => asked('listStaffManagers', 30),
    () => asked('queryStaffActivity', { from, to: '2100-01-01' }),
    () => asked('listGoalsByManager'),
    () => asked('listGoalsByTrainer'),
    () => asked('listGoalsByClient'),
    () => asked('listGoalCategories'),
    () => asked('listGoalCompletionEvents', { from }),
    () => asked('getChurnPredictions', companyId),
    () => asked('listContractTemplates'),
    () => asked('getEngagementChain', app.server.account('client').userId),
    () => asked('filterClientsByCustomField', { fieldDefinitionId: 'f', op: 'eq', value: '42' }),
    () => asked('programStudioList', 'company'),
    () => asked('programStudioInstances', 'company', ID),
    () => asked('programStudioDecisions', 'company', ID, ID),
  ])('loses no other entry over an odd one: %s', async (request) => {
    // `set` returns the function that takes the answer back, and it is called when the test ends.
    for (const [route, reply] of Object.entries(REPLIES))
      onTestFinished(app.server.answers.set(route as keyof typeof REPLIES, () => reply));
    // Read before the damage starts, as the measure for the second reading.
    const usual = await entriesOf(request());
    // An empty list would be contained in anything, and the last check would pass without testing
    // a thing.
    expect(usual).not.toEqual([]);
    receiveOddEntries();
    // Asks for at least the usual entries. A damaged one may stay if its reader can do without the
    // missing field.
    expect(await entriesOf(request())).toEqual(expect.arrayContaining([...usual]));
  });
});

describe('figures from the mirror', () => {
  const since = '2020-01-01';

  // Each row spoils an otherwise valid request. The first is wrong in company and kind, and being
  // denied access shows that the company is checked first.
  it.each([
    [{ companyId: 'other', kind: 'nonsense' }, 'Access denied'],
    [{ since: 'yesterday' }, 'Invalid rollup request'],
    [{ rangeDays: '7' }, 'Invalid rollup option'],
    [{ clientUserId: '' }, 'Invalid client scope'],
  ])('refuse the rollup %j', async (fields, error) => {
    // `fields` comes last so that it replaces the valid values.
    const request = { companyId, kind: 'cohort', since, ...fields };
    expect(await app.ask('analytics:portfolio-rollup', request)).toEqual({ success: false, error });
  });

  it('show each alert and each risk in the demo company', async () => {
    const owner = app.server.account('owner').userId;
    const live = { liveRead: true };
    const portfolio = (await dataOf(
      'analytics:compute-portfolio',
      owner,
      companyId,
      live,
    )) as PortfolioMetrics;
    // Fixed by the demo data, so a change there or in the alert rules shows up here.
    expect(portfolio.alerts).toHaveLength(3);
    const risks: unknown[] = [];
    // The segments list the clients by band; taken together they give the ids to ask for one by
    // one.
    for (const { id } of portfolio.clientSegments.bands.flatMap(({ clients }) => clients)) {
      risks.push(asRecord(await dataOf('analytics:compute-client', id, live)).risks);
    }
    // Compared as sets: how often a risk occurs is left open, but a missing or an additional type
    // fails.
    expect(new Set(risks.flat().map((risk) => asRecord(risk).type))).toEqual(
      new Set(['logging_gap', 'training_miss', 'contract_days_left']),
    );
  });

  it('give no trainer report without ids, and no survey overview of another company', async () => {
    expect(await dataOf('analytics:trainer-time', 'trainer', '')).toBeNull();
    // The second row has the right company but null as range, which is refused where a missing one
    // would get the default.
    for (const args of [['other'], [companyId, null]]) {
      expect(await app.ask('analytics:survey-portfolio', ...args)).toMatchObject({
        error: 'Invalid survey portfolio scope',
      });
    }
  });

  it("fill every report of the demo's trainer without scanning a table", async () => {
    // The tests before this one ran as the owner, and these reports are to be seen as the trainer
    // sees them.
    await app.signOut();
    await app.signIn('trainer');
    const trainer = app.server.account('trainer').userId;
    const reports = [
      await dataOf('analytics:portfolio-exercises', trainer, companyId),
      await dataOf('analytics:trainer-actions', trainer, companyId),
      await dataOf('analytics:trainer-time', trainer, companyId),
    ];
    // Goes through the service's own list of kinds, so a new kind is tested without a change here.
    for (const kind of PORTFOLIO_ROLLUP_KINDS) {
      reports.push(
        await dataOf('analytics:portfolio-rollup', { companyId, kind, since, clientUserId: null }),
      );
    }
    // An empty list anywhere in a report means that the demo left a part of it unfilled. Only a
    // list named `unmapped` may be empty, which the lookbehind lets through.
    for (const report of reports)
      expect(JSON.stringify(report)).not.toMatch(/(?<!"unmapped":)\[\]/);
    // No range is sent, so the 30 days come from the handler's default.
    expect(await dataOf('analytics:survey-portfolio', companyId)).toMatchObject({
      rangeDays: 30,
      summary: { rate: expect.any(Number) },
      surveys: [{ surveyName: 'Wochenrückblick' }],
    });
    // Looks for the app's own log message about a scan, so it has to come after the reports have
    // run.
    expect(app.log.lines().join()).not.toContain('A query scans');
  }, 30_000);
});
