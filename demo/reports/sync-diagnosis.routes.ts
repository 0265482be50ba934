/*
 * Takes in sync reports from app installations and lets support ask for a fresh snapshot. A new
 * case opens a request, the installation finds it by polling, and a snapshot that quotes the
 * request's id closes it. Reports and requests are stored by caller and installation, cases by
 * caller and the id that the client chose.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { instantOf } from '../clock';
import { parsedBody } from '../http/parsed-body';
import { json, noContent } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/**
 * One hour in milliseconds, the unit of the clock it is added to.
 */
const REQUEST_OPEN_MS = 3_600_000;

const sender = { schema_version: z.literal(1, 'unsupported_schema'), installation_id: z.guid() };
/**
 * Loose objects keep fields that the schema doesn't name, so the stored report retains whatever
 * else the app sent.
 */
const snapshot = z.looseObject({ ...sender, request_id: z.guid().optional() });
const events = z.array(z.looseObject({ event_id: z.guid() }));
const batch = z.object({ ...sender, events: events.max(60) });
const supportCase = z.object({ client_case_id: z.guid(), snapshot, events });

/** Keeps each installation's latest reports. Support follows a new case up with one request. */
export const routes: RouteFamily = ({ documents, database: { clock } }) => [
  route('POST /api/v2/diagnostics/sync/snapshots', ({ request, caller }) => {
    const body = parsedBody(request, snapshot);
    const owner = `${caller.userId}/${body.installation_id}`;
    // Merging leaves the events of the same installation in place, as the events route does with
    // the snapshot.
    documents.merge('sync-diagnosis', owner, { snapshot: body });
    // A snapshot that quotes another id leaves the open request alone.
    if (body.request_id === documents.read('sync-request', owner).request_id)
      documents.replace('sync-request', owner, {});
    return noContent;
  }),

  route('POST /api/v2/diagnostics/sync/events', ({ request, caller }) => {
    const { installation_id, events } = parsedBody(request, batch);
    documents.merge('sync-diagnosis', `${caller.userId}/${installation_id}`, { events });
    return noContent;
  }),

  route('GET /api/v2/diagnostics/sync/requests', ({ request: { query }, caller }) => {
    const open = documents.read('sync-request', `${caller.userId}/${query.get('installation_id')}`);
    return json({ requests: open.request_id ? [open] : [] });
  }),

  route('POST /api/v2/diagnostics/sync/cases', ({ request, caller }) => {
    const body = parsedBody(request, supportCase);
    const key = `${caller.userId}/${body.client_case_id}`;
    // Sending a case again changes nothing: it keeps its first case_id, and so its support code,
    // and opens no second request.
    if (!documents.read('sync-case', key).case_id) {
      documents.replace('sync-case', key, { ...body, case_id: randomUUID() });
      documents.replace('sync-request', `${caller.userId}/${body.snapshot.installation_id}`, {
        kind: 'snapshot',
        request_id: randomUUID(),
        expires_at: instantOf(clock.now() + REQUEST_OPEN_MS),
      });
    }
    const case_id = String(documents.read('sync-case', key).case_id);
    // The code is the last 12 characters of the case's UUID, its final group, in capitals.
    return json({ case_id, support_code: `D-${case_id.slice(-12).toUpperCase()}` });
  }),
];
