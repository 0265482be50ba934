/*
 * Gives tests of the assistant a running service and helpers that drive it through its tool calls.
 * Calling eachAssistant registers vitest hooks, so it belongs where tests are declared, not inside
 * one. The service, connection and context live in variables shared by the helpers and are
 * replaced before each test. The full path is apply: it proposes, approves, waits for the server,
 * then compares the stored rows with the approved steps and looks for changes nobody approved.
 */
import type { AiAction } from '@shared/ai/action-payloads';
import { AI_DOMAINS, type AiDomain } from '@shared/ai/domain-sources';
import type { AiChangeStep, AiOperation } from '@shared/ai/records';
import { isSameJson } from '@shared/core/canonical-json';
import type { UnknownRecord } from '@shared/core/guards';
import { isWaiting } from '@shared/nutrition/waiting-plan';
import { isTableName } from '@shared/sdk/schema/tables';
import { beforeAll, beforeEach, vi } from 'vitest';
import { z } from 'zod';
import { trainingApp } from '../../training/testing/training-app';
import type { AiService } from '../ai-service';
import { matchesRow } from '../server-fields';

const item = z.object({
  record_ref: z.string(),
  entity_type: z.string(),
  fields: z.record(z.string(), z.unknown()),
});
export const pageSchema = z.object({
  items: z.array(item),
  coverage: z.object({ total_count: z.number(), next_cursor: z.string().optional() }),
});
/**
 * Parsing drops the other keys of the answer, so the result can be passed on whole as the
 * arguments of qv_request_apply.
 */
const requested = z.object({ proposal_id: z.string(), revision: z.string() });

/** Which the company measures. */
const METRICS = ['body_weight', 'body_fat_pct', 'hip_cm', 'mood', 'nutrition_logged', 'steps'];

/** What clients are to lift, eat and take. */
const PRESCRIBED = [
  ...(['workout_plans', 'workouts', 'workout_exercises', 'progression_rules'] as const),
  ...(['nutrition_plans', 'supplement_plans', 'supplement_plan_items'] as const),
];
/** Whose a new row is, and from when. */
const BOOKED = /^(id|user_id|company_id|created_by|start_date|(created|assigned)_at)$/;

/**
 * Actions whose tool is named after them: nutrition_plan goes to qv_prepare_nutrition_plan, while
 * workout_session matches nothing here and goes through qv_prepare_action with its name as an
 * argument.
 */
const WITH_OWN_TOOL = /^(\w+_plan|workout_entry|progression_rule|plan_copy)$/;

/** The main process beside the demo server, and for each test a connection with an open client. */
export function eachAssistant() {
  const app = trainingApp();
  let service: AiService;
  let connectionId = '';
  let contextId = '';

  /** Like a new process, it knows only what is stored. */
  async function startService(): Promise<void> {
    const { AiService } = await import('../ai-service');
    const { createAiDeps } = await import('../create-ai-deps');
    // On the first start there's no service yet. Later calls dispose of the former one before it's
    // replaced.
    service?.dispose();
    service = new AiService(createAiDeps(() => {}));
  }

  async function grant(
    domains: readonly AiDomain[] = AI_DOMAINS,
    { id: contractId, clientId } = app.contract,
  ): Promise<void> {
    // The grant comes before the context is opened for the same client and contract. The context
    // id is kept because tool sends it with each call.
    await service.grant({ connectionId, clientId, contractId, domains });
    const opened = await service.openIntegratedContext(connectionId, clientId, contractId);
    if (opened.status === 'error') throw new Error(opened.error.message);
    contextId = String(opened.data.context_id);
  }

  beforeAll(async () => {
    for (const metric_key of METRICS) await app.given('progress_metrics', { metric_key });
  });
  // The order matters: the connection is created on the new service, and grant needs that
  // connection's id.
  beforeEach(async () => {
    await startService();
    connectionId = service.createConnection('integrated').id;
    await grant();
  });

  /** The result's data. A refusal is thrown as "code: message". */
  async function tool(name: string, args: UnknownRecord = {}): Promise<UnknownRecord> {
    // The arguments are spread last, so a test can send a context_id other than the current one.
    const result = await service.call(connectionId, name, { context_id: contextId, ...args });
    if (result.status === 'ok') return result.data;
    throw new Error(`${result.error.code}: ${result.error.message}`);
  }

  // Follows next_cursor by calling itself until a page has none, and joins the pages in order.
  // With 450 rows and full pages that takes three calls: 200, 200 and 50.
  async function all(name: string, args: UnknownRecord, cursor?: string) {
    const { items, coverage } = pageSchema.parse(await tool(name, { ...args, limit: 200, cursor }));
    const { next_cursor } = coverage;
    const rest: typeof items = next_cursor ? await all(name, args, next_cursor) : [];
    return [...items, ...rest];
  }

  // Without an id the first row of the table is taken, so a test with several such rows should
  // name one.
  function refIn(items: readonly z.output<typeof item>[], table: string, id?: unknown): string {
    const found = items.find(
      (each) => each.entity_type === table && (!id || each.fields.id === id),
    );
    if (!found) throw new Error(`No row of ${table} was returned`);
    return found.record_ref;
  }

  const operation = (id: string): AiOperation | undefined =>
    service.state().operations.find((each) => each.id === id);

  // Stops before the approval and returns it as a function, so a test can look at the steps or
  // change something first.
  async function propose(action: AiAction, payload: UnknownRecord, target_ref?: string) {
    const args = { payload, target_ref, rationale: 'Test' };
    const proposal = requested.parse(
      await (WITH_OWN_TOOL.test(action)
        ? tool(`qv_prepare_${action}`, args)
        : tool('qv_prepare_action', { action, ...args })),
    );
    const id = String((await tool('qv_request_apply', proposal)).operation_id);
    // Takes the newest proposal to be the one just made, so proposals mustn't be made in parallel.
    const steps = service.state().proposals.at(-1)?.steps ?? [];
    return { id, ...proposal, steps, approve: () => service.approve(id, proposal.revision) };
  }

  /** Waits until the server has responded. */
  const settled = (id: string) =>
    vi.waitFor(async () => {
      // A throw makes waitFor try again, for up to 15 seconds. Any status but sync_pending ends
      // the wait, a failed one included, so the caller has to check the outcome.
      await service.reconcileOperations();
      const now = operation(id);
      if (now?.status === 'sync_pending') throw new Error('The operation is still pending');
      return now;
    }, 15_000);

  /** What was approved is what the server has. A plan that waits for its first day is off until then. */
  function expectStored({ table, id, targetId = id, values, operation }: AiChangeStep): void {
    if (operation === 'special' || !isTableName(table)) return;
    // A missing row is compared as an empty one, so the failure below names the table and id.
    const row = app.server.database.live(table, targetId) ?? {};
    // A plan is shown, or over, from its approval on.
    const isStamp = (name: string) => /^(published|archived)_at$/.test(name) && values[name];
    // Leaves out a stamp just when the step sets one; a stamp approved as null is still compared.
    const said = Object.fromEntries(Object.entries(values).filter(([name]) => !isStamp(name)));
    const isSettled = isWaiting(row) || isWaiting(values) || matchesRow(table, said, row);
    if (!isSettled) throw new Error(`${table} ${targetId} isn't stored as it was approved`);
  }

  const prescribed = () => {
    // Copies the rows, so a later write doesn't alter the snapshot. updated_at and sync_version
    // are blanked because they may differ without any change to what is prescribed.
    const rows = PRESCRIBED.flatMap((table) => app.server.database.find(table));
    return new Map(rows.map((row) => [row.id, { ...row, updated_at: null, sync_version: null }]));
  };

  /** The trainer agrees to what the steps say. A plan that is closed ends on that day. */
  function expectNothingElse(
    before: ReturnType<typeof prescribed>,
    steps: readonly AiChangeStep[],
  ): void {
    // One deleting step switches the comparison off for the whole proposal.
    if (steps.some(({ operation }) => operation === 'delete')) return;
    for (const [rowId, row] of prescribed()) {
      const now: UnknownRecord = row;
      // A step that creates a row has no targetId, so its own id is used. A row that no step names
      // gets empty values, and any change to it counts as unapproved.
      const { values = {} } = steps.find(({ id, targetId = id }) => targetId === rowId) ?? {};
      const old: UnknownRecord = before.get(rowId) ?? {};
      // A column may change if a step names it, if it's the end_date of a row whose status is set,
      // or if it's a booking column that was empty. A new row starts from nothing, so its user_id
      // may appear unannounced, but its notes may not.
      const isSaid = (name: string) =>
        name in values ||
        (name === 'end_date' && 'status' in values) ||
        (!old[name] && BOOKED.test(name));
      // Null and absent count as equal, so a new row's empty columns need no mention.
      const other = Object.entries(row).find(
        ([name, value]) => !isSaid(name) && !isSameJson(value ?? null, old[name] ?? null),
      );
      // One that is put off is off until its new first day.
      if (other && !isWaiting(old) && !isWaiting(now))
        throw new Error(`Nobody has agreed to ${other.join(': ')}`);
    }
  }

  return {
    app,
    // Getters, because both variables are assigned anew before each test; a plain property would
    // keep the value from when eachAssistant was called.
    get service() {
      return service;
    },
    get connectionId() {
      return connectionId;
    },
    startService,
    grant,
    tool,
    operation,
    propose,
    settled,
    read: (domain: AiDomain) => all('qv_read_client_data', { domain }),
    ref: async (domain: AiDomain, table: string, id?: unknown) =>
      refIn(await all('qv_read_client_data', { domain }), table, id),
    libraryRef: async (entity_type: string, id: unknown) =>
      item.parse(await tool('qv_get_catalog_item', { entity_type, id })).record_ref,
    search: async (table: string, args: UnknownRecord) =>
      refIn(await all('qv_search_catalog', args), table),

    /** Proposes, approves and waits for the server. Returns the steps. */
    async apply(action: AiAction, payload: UnknownRecord, targetRef?: string) {
      // Has to be taken before the approval, or the changes would already be in it.
      const before = prescribed();
      const { id, steps, approve } = await propose(action, payload, targetRef);
      await approve();
      const outcome = await settled(id);
      // Also throws when the operation is no longer known, since outcome is then undefined.
      if (outcome?.status !== 'completed') throw new Error(`${outcome?.status}: ${outcome?.error}`);
      for (const step of steps) expectStored(step);
      expectNothingElse(before, steps);
      return steps;
    },
  };
}
