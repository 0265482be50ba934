/**
 * What an assistant costs: a page of a very large table that is mirrored, and a plan from proposal to
 * outbox. The server's responses are prepared, so the figures hold no network time.
 */

import { AiService } from '@main/services/ai/ai-service';
import { createAiDeps } from '@main/services/ai/create-ai-deps';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { mainSdkService } from '@main/services/sdk/main-sdk-service';
import type { AiToolResult } from '@shared/ai/records';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { type Figure, figure, withinStall } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { instant, list, uuid } from './measuring/sample-values';
import { settleHeap } from './measuring/settle-heap';
import { longestStall, milliseconds } from './measuring/times';

/** More than anybody types in ten years. */
const PAGES = 20;
/**
 * With 20 pages this makes 10,000 rows, the total that `readPage` insists on.
 */
const PAGE_ROWS = 500;
/**
 * Handed to `timed` in place of a bare time, with a limit of 1, which turns a fixed allowance into
 * the same kind of ratio as the other figure.
 */
const ALLOWED_PLAN_MS = 2000;

const [clientId, contractId, companyId] = [uuid(2, 1), uuid(3, 1), uuid(4, 1)];

/**
 * The second part of the id is n itself, which keeps ids unique, while the first part shuffles
 * their order: n = 1 gives 7919 and n = 7 gives 5412, so the later reading sorts first.
 */
const reading = (n: number) => ({
  // Scattered, so that the sort has work to do.
  id: uuid((n * 7919) % 50_021, n),
  user_id: clientId,
  company_id: companyId,
  metric_key: 'metric_1',
  value_number: n % 100,
  source_type: 'manual',
  measured_at: instant(n),
  updated_at: instant(n),
});

/** As bytes, which is how a response arrives. */
const metricPages = list(PAGES, (page) =>
  Buffer.from(
    JSON.stringify({
      data: list(PAGE_ROWS, (n) => reading(page * PAGE_ROWS + n)),
      cursor: String(page + 1),
      has_more: page + 1 < PAGES,
    }),
  ),
);

/**
 * Keyed by the last word of a request's path. A name that is missing here gets an empty list from
 * `respond`.
 */
const FEEDS: Readonly<Record<string, unknown>> = {
  contracts: [{ id: contractId, client_id: clientId, company_id: companyId, status: 'active' }],
  exercises: list(400, (n) => ({ id: uuid(5, n), name: `Exercise ${n}` })),
};

async function respond(address: URL): Promise<Response> {
  // A real response never arrives within the same turn of the loop.
  await new Promise(setImmediate);
  // Splits at slashes, underscores and hyphens and keeps the last piece, so a path ending in
  // `client_contracts` is answered as `contracts`. Endpoints that share their last word share an
  // answer.
  const name = address.pathname.split(/[/_-]/).at(-1) ?? '';
  // Fails as Node's fetch does when the network is gone. `applyPlan` expects its change to remain
  // at `sync_pending`.
  if (name === 'batch') throw new TypeError('fetch failed');
  if (name === 'profile') return Response.json({ id: clientId });
  // A first request has no cursor, and `Number(null)` is 0, which picks the first page. Each page
  // names the next index as its cursor; an index past the end finds nothing and falls through to
  // the empty answer.
  const page = name === 'entries' && metricPages[Number(address.searchParams.get('cursor'))];
  if (page) return new Response(page);
  return Response.json({ data: FEEDS[name] ?? [], has_more: false });
}

/**
 * Turns an error result into an exception, so a failed tool call ends the bench instead of being
 * timed as a quick success.
 */
function dataOf(result: AiToolResult): UnknownRecord {
  if (result.status === 'error') throw new Error(result.error.message);
  return result.data;
}

/**
 * Runs the work once and draws two figures from that run: its whole duration against `bare`, and
 * the longest time it held the main loop. The heap is settled first, so that garbage from the
 * preparations weighs less on the result.
 */
async function timed(
  name: string,
  work: () => Promise<void>,
  bare: number,
  label: string,
  limit: number,
) {
  await settleHeap();
  const start = performance.now();
  const stall = await longestStall(work);
  return [
    figure(name, { ours: performance.now() - start, bare }, { limit, bare: label }),
    withinStall('  its longest stall', stall),
  ];
}

async function measure(service: AiService): Promise<Figure[]> {
  // Both tables are pulled before any timing starts, so the measured read does not include filling
  // the mirror.
  for (const table of ['client_contracts', 'metric_entries'])
    await mainSdkService.getOfflineRepo(table).pullFromServer();
  const connectionId = service.createConnection('integrated').id;
  await service.grant({
    connectionId,
    clientId,
    contractId,
    domains: ['metrics', 'workout_plans'],
  });
  const opened = await service.openIntegratedContext(connectionId, clientId, contractId);
  const { context_id } = dataOf(opened);
  // Adds the context id to every call, which is why the context has to be opened first, and
  // unwraps the result through `dataOf`.
  const tool = async (name: string, args: UnknownRecord) =>
    dataOf(await service.call(connectionId, name, { context_id, ...args }));

  const readPage = async () => {
    const { coverage } = await tool('qv_read_client_data', { domain: 'metrics' });
    if (asRecord(coverage).total_count !== PAGES * PAGE_ROWS) throw new Error('Rows are missing');
  };
  // The yardstick is decoding and parsing the same 20 responses; reading them through the tool may
  // take up to 20 times as long.
  const parsing = await milliseconds(() => metricPages.map((page) => JSON.parse(page.toString())));
  const page = await timed('a page of 10,000 metric rows', readPage, parsing, 'parsing them', 20);

  // The plan names its exercises by the `record_ref` that the catalogue returns, not by their ids.
  // These ten lookups happen before the clock starts.
  const entries: UnknownRecord[] = [];
  for (const id of list(10, (n) => uuid(5, n))) {
    const { record_ref } = await tool('qv_get_catalog_item', { entity_type: 'exercises', id });
    entries.push({
      exercise_ref: record_ref,
      prescription: { sets: list(3, () => ({ reps: 10 })) },
    });
  }
  const payload = {
    name: 'Plan',
    start_date: '2099-01-01',
    sessions: list(6, (n) => ({ name: `Day ${n}`, entries })),
  };
  // Each step needs what the one before returned: the proposal yields an id and a revision, the
  // request to apply yields an operation, and approval takes that operation with the same
  // revision. Approval goes directly to the service, not through a tool call.
  const applyPlan = async () => {
    const { proposal_id, revision } = await tool('qv_prepare_workout_plan', {
      payload,
      rationale: 'Bench',
    });
    const { operation_id } = await tool('qv_request_apply', { proposal_id, revision });
    const { status } = await service.approve(String(operation_id), String(revision));
    if (status !== 'sync_pending') throw new Error(`The plan ended as ${status}`);
  };
  const name = 'preparing and applying 6 workouts of 10 entries';
  return [...page, ...(await timed(name, applyPlan, ALLOWED_PLAN_MS, 'allowed', 1))];
}

export const run = (): Promise<readonly Figure[]> =>
  onStandInDesktop(async () => {
    // Kept so that the real function can be put back at the end. The replacement is installed
    // before the SDK is initialized, so requests made from then on get prepared answers.
    const { fetch } = globalThis;
    globalThis.fetch = (address) => respond(new URL(String(address)));
    mainSdkService.setUserId(uuid(2, 0));
    mainSdkService.setCompanyId(companyId);
    await mainSdkService.initialize({ authToken: 'token', userRoles: ['trainer'] });
    const service = new AiService(createAiDeps(() => {}));
    try {
      // The `await` matters: without it the `finally` block would dispose of the service and close
      // the store while the measurements were still running.
      return await measure(service);
    } finally {
      service.dispose();
      mainSdkService.clear();
      sdkStorage.close();
      globalThis.fetch = fetch;
    }
  });
