/*
 * Drives the table client against a recorded server and compares the requests it sends and the
 * results it returns. Pulls are checked for address, query, column filtering and the fallback
 * without sensor options. Pushes are checked for the route they take, the shape of their mutations
 * and their consent header. Several cases assert that no request, or no further one, goes out.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { BaseTableClient, type TableClientOptions } from './table-client';
import { jsonResponse, recordServer } from './testing/recorded-server';

/**
 * Calls version 2 mutation routes only when `more` asks for it.
 */
const clientOf = (
  tableName: string,
  roles: readonly string[] = ['trainer'],
  more: Partial<TableClientOptions> = {},
) =>
  new BaseTableClient({
    tableName,
    apiBaseUrl: 'http://server/api/v1',
    getAuthToken: () => 'token',
    getUserRoles: () => roles,
    ...more,
  });

// Runs after a failed test too, so neither a stubbed global nor a fake clock reaches the next one.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

describe('a pull', () => {
  it.each([
    ['tasks', ['trainer'], '/api/v2/staff/sync/tasks'],
    ['client_goals', ['owner'], '/api/v1/sync/client_goals'],
    // Never falls back to the silo of another kind of caller.
    ['tasks', ['client'], '/api/v1/sync/tasks'],
  ])('of %s by %j calls %s', async (table, roles, path) => {
    const requests = recordServer();
    // All three values are falsy and drop out of the query, so the expected URLs have no question
    // mark.
    await clientOf(table, roles).sync({ cursor: '', limit: 0, includeSoftDeleted: false });
    expect(requests.map(({ url }) => url)).toEqual([`http://server${path}`]);
    expect(requests[0]?.headers.get('authorization')).toBe('Bearer token');
  });

  it('writes its options in order, form-encoded', async () => {
    const requests = recordServer();
    // Given in another order than expected below: the order comes from `queryOf`, not from the
    // caller's object.
    await clientOf('metric_entries').sync({
      omitMetricKeys: ['heart_rate', 'steps'],
      sensorHistoryDays: 90,
      includeSoftDeleted: true,
      limit: 1000,
      cursor: '2026|1',
    });
    expect(requests[0]?.url.split('?')[1]).toBe(
      'cursor=2026%7C1&limit=1000&include_deleted=true&sensor_history_days=90&omit_metric_keys=heart_rate%2Csteps',
    );
  });

  it('returns the cursor and strips columns that nobody may see', async () => {
    // The page has a `cursor` but no `next_cursor`, so the client fills in the second from the
    // first.
    const page = { data: [{ id: 'p', password_hash: 'x' }], cursor: 'c1', has_more: true };
    recordServer(jsonResponse(page));
    expect(await clientOf('profiles').sync()).toEqual({
      data: [{ id: 'p' }],
      cursor: 'c1',
      next_cursor: 'c1',
      has_more: true,
    });
  });

  it('never quotes an unreadable response, since its failure reaches the log', async () => {
    // The broken JSON holds a client's note, which a parser's message could repeat.
    recordServer(new Response('{"data":[{"content":"knee pain"} oops'));
    const failure = await clientOf('client_notes').sync().catch(String);
    expect(failure).toContain('not JSON');
    expect(failure).not.toContain('knee');
  });

  it('goes on without sensor options for five minutes when the server knows none', async () => {
    vi.useFakeTimers();
    const refusal = { message: 'Unsupported omit_metric_keys' };
    // Only the first request is refused. The ones after it get a page that the client accepts.
    const requests = recordServer(jsonResponse(refusal, 400));
    const client = clientOf('metric_entries');
    // Even an empty list counts as a sensor option, since its parameter is still sent.
    const options = { limit: 5, omitMetricKeys: [] };

    expect((await client.sync(options)).sensor_policy_fallback).toBe(true);
    expect((await client.sync(options)).sensor_policy_fallback).toBe(true);
    // Exactly the length of the fallback: at its last millisecond no time is left, so the next
    // pull asks in full again.
    vi.advanceTimersByTime(300_000);
    expect((await client.sync(options)).sensor_policy_fallback).toBeUndefined();
    // The first pull makes two requests, the refused one and its repetition. The second goes
    // straight to the reduced query, and the third returns to the full one.
    expect(requests.map(({ url }) => url.split('?')[1])).toEqual([
      'limit=5&omit_metric_keys=',
      'limit=5',
      'limit=5',
      'limit=5&omit_metric_keys=',
    ]);
  });

  // Only a text that names a sensor parameter starts the fallback. In the second row `error` is an
  // object, not a text, so its words don't count.
  it.each([
    ['another complaint', { message: 'Unsupported cursor' }],
    ['the words inside an error object', { error: { message: 'Unsupported omit_metric_keys' } }],
  ])('fails at once on a 400 with %s', async (_, body) => {
    const requests = recordServer(jsonResponse(body, 400));
    await expect(clientOf('metric_entries').sync({ omitMetricKeys: ['x'] })).rejects.toMatchObject({
      message: expect.stringMatching(/^\[metric_entries \/api\/v2\/staff\/sync\/metric-entries\] /),
      status: 400,
    });
    // One request means that no second attempt without the options was made.
    expect(requests).toHaveLength(1);
  });

  it('that the roles forbid is never sent', async () => {
    const requests = recordServer();
    const onError = vi.fn();
    const refused = clientOf('audit_log', ['trainer'], { onError }).sync();
    await expect(refused).rejects.toThrow('Permission denied: view on audit_log');
    // The refusal reaches the callback and the caller alike, each of them once.
    expect(onError).toHaveBeenCalledOnce();
    expect(requests).toEqual([]);
  });
});

describe('a push', () => {
  it('sends inserts, updates and deletes in one batch, without closed columns', async () => {
    const requests = recordServer(jsonResponse({ success: true }));
    // The hash is dropped, while `bio: null` stays: null is a value to write, not a missing
    // column.
    await clientOf('profiles', ['owner']).pushChanges({
      updates: [{ id: 'p', updated_at: '2026-01-01T00:00:00Z', password_hash: 'x', bio: null }],
    });
    // Deletes are named first here, yet the batch below carries the insert before them.
    await clientOf('client_notes').pushChanges({ deletes: ['b'], inserts: [{ id: 'a' }] });
    // `pushChanges` passes no consents, so the header is missing altogether. `pushBatch` differs:
    // without consents it sends `{}`.
    expect(requests[0]?.headers.has('x-health-consent-epochs')).toBe(false);
    expect(requests.map(({ method, url, body }) => [method, url, body])).toEqual([
      [
        'POST',
        'http://server/api/v1/sync/batch',
        {
          mutations: [
            expect.objectContaining({
              table: 'profiles',
              operation: 'update',
              payload: { id: 'p', updated_at: '2026-01-01T00:00:00Z', bio: null },
            }),
          ],
        },
      ],
      [
        'POST',
        'http://server/api/v1/sync/batch',
        {
          mutations: [
            expect.objectContaining({ operation: 'create', payload: { id: 'a' } }),
            expect.objectContaining({ operation: 'delete', payload: { id: 'b' } }),
          ],
        },
      ],
    ]);
  });

  // Empty lists need neither a permission nor a request, and the push still counts as a success.
  it('of nothing sends no request', async () => {
    const requests = recordServer();
    const pushed = await clientOf('client_notes').pushChanges({ inserts: [], deletes: [] });
    expect(pushed).toEqual({ success: true, data: null });
    expect(requests).toEqual([]);
  });

  it('from the outbox goes as it is, with its consents, and a refused batch is an error', async () => {
    // The first response serves the push with consents, the second refuses the one without.
    const requests = recordServer(
      jsonResponse({ successes: [] }),
      jsonResponse({}, 429, { 'retry-after': '7' }),
    );
    const client = clientOf('client_contracts');
    const mutation = {
      id: 'm',
      table: 'client_contracts',
      operation: 'create',
      payload: { id: 'c' },
    } as const;
    await client.pushBatch([mutation], { body: 3 });
    // The mutation arrives unchanged: `pushBatch` neither filters columns nor builds anything new.
    expect(requests[0]?.body).toEqual({ mutations: [mutation] });
    expect(requests[0]?.headers.get('x-health-consent-epochs')).toBe('{"body":3}');
    // The message joins the table, the route, the action and the status. The 7 seconds of the
    // header become 7000 ms.
    await expect(client.pushBatch([mutation])).rejects.toMatchObject({
      message: '[client_contracts /sync/batch] Batch push failed (status 429)',
      retryAfterMs: 7000,
    });
    expect(requests[1]?.headers.get('x-health-consent-epochs')).toBe('{}');
  });

  it('over version 2 uses the routes that exist and one batch for the rest', async () => {
    // Answers in the order of the requests: the create, the delete, then the batch. The 404 to the
    // delete doesn't stop the push.
    const requests = recordServer(jsonResponse({}), jsonResponse({}, 404), jsonResponse({}));
    await clientOf('nutrition_entries', ['trainer'], { useV2Mutations: true }).pushChanges({
      inserts: [{ id: 'a' }],
      updates: [{ id: 'b' }],
      deletes: ['c/../d'],
    });
    expect(requests.map(({ method, url }) => `${method} ${url}`)).toEqual([
      'POST http://server/api/v2/staff/nutrition-entries',
      'DELETE http://server/api/v2/staff/nutrition-entries/c%2F..%2Fd',
      'POST http://server/api/v1/sync/batch',
    ]);
    // The update has no route of its own for this table, so it alone is left for the batch.
    expect(requests[2]?.body).toMatchObject({ mutations: [{ operation: 'update' }] });
  });

  // The option is on, but a client has no silo for this table, and `resolveNamespace` answers
  // `v1`.
  it('over version 2 takes the batch for a caller whom no silo serves', async () => {
    const requests = recordServer(jsonResponse({ success: true }));
    const client = clientOf('nutrition_entries', ['client'], { useV2Mutations: true });
    await client.pushChanges({ inserts: [{ id: 'a' }] });
    expect(requests.map(({ url }) => url)).toEqual(['http://server/api/v1/sync/batch']);
  });

  // The create is refused, so the update behind it is never sent.
  it('over version 2 stops at the first refusal', async () => {
    const requests = recordServer(jsonResponse({}, 500));
    const client = clientOf('workout_plans', ['trainer'], { useV2Mutations: true });
    const pushed = client.pushChanges({ inserts: [{ id: 'a' }], updates: [{ id: 'b' }] });
    await expect(pushed).rejects.toThrow(
      '[workout_plans v2 create] v2 mutation failed (status 500)',
    );
    expect(requests).toHaveLength(1);
  });
});
