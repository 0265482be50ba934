/*
 * Builds the steps of one proposal from rows held in memory, by running buildSteps over an
 * AiReadSession whose sources are fixed answers. The request callback receives the reference of
 * the row in question and two helpers that register further rows, and returns the action, the
 * payload and an optional target. References and reads share one fixed context, so the callback's
 * references are filed under the same id that the reads work with.
 */
import type { AiAction } from '@shared/ai/action-payloads';
import { AI_DOMAINS, domainOf } from '@shared/ai/domain-sources';
import type { AiClientContext } from '@shared/ai/records';
import type { UnknownRecord } from '@shared/core/guards';
import { AiReadSession, type AiRecord } from '../reads/read-session';
import { AiReferences, CATALOG_PREFIX } from '../references';
import { buildSteps } from '../steps/build-steps';

const context: AiClientContext = {
  id: 'ctx',
  connectionId: 'connection',
  clientId: 'client',
  contractId: 'contract',
  domains: AI_DOMAINS,
  identity: { actorId: 'trainer', companyId: 'company', roles: ['trainer'], brand: 'b' },
  purpose: '',
  scopeRevision: '',
  createdAt: '',
};

const CONTRACTS = 'client_contracts';
/**
 * Takes its ids from the context, so the contract found is an active one of this same client.
 */
const CONTRACT = { id: context.contractId, client_id: context.clientId, status: 'active' };

interface Request {
  readonly action: AiAction;
  readonly payload: UnknownRecord;
  readonly targetRef?: string;
}

/** What a proposal about a record would store. No application runs around it, so it is quick. */
export async function stepsBesideRows(
  { table, row }: AiRecord,
  rowsOf: (table: string) => readonly UnknownRecord[],
  request: (
    ref: string,
    libraryRef: (table: string, id: string) => string,
    refOf: (table: string, row: UnknownRecord) => string,
  ) => Request,
) {
  const refs = new AiReferences();
  const reads = new AiReadSession(
    {
      identity: () => context.identity,
      language: () => 'de',
      // The contract table is answered here with a fresh copy; rowsOf is not asked for it, so a
      // caller can't replace the contract.
      readTable: async (name) => ({
        rows: name === CONTRACTS ? [{ ...CONTRACT }] : rowsOf(name),
        complete: true,
      }),
      verifyClient: async () => ({ timezone: 'Europe/Berlin' }),
      specialDomain: async () => ({ records: [], status: 'complete' }),
    },
    context,
  );
  const refOf = (table: string, row: UnknownRecord) =>
    refs.add(context.id, domainOf(table), table, row);
  const libraryRef = (table: string, id: string) =>
    refs.add(context.id, 'workout_plans', CATALOG_PREFIX + table, { id });
  // References must be registered before buildSteps runs, because the request carries them as
  // plain strings.
  const asked = request(refOf(table, row), libraryRef, refOf);
  // Spread after the undefined default, so a targetRef from the request wins.
  return (await buildSteps({ targetRef: undefined, ...asked, refs, reads })).steps;
}
