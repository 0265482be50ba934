/*
 * Wires reading, state storage, step building, execution and reconciliation into the one object
 * the AI service works with. Whatever has to read on behalf of a call gets an `AiReadSession` made
 * for that call, from the shared `reading` functions and the call's own context, so a session
 * isn't handed from one call to another.
 */
import { onDeadLetter } from '../broadcast';
import { onScopePurge } from '../persistence/scope/scope-purge';
import { shownLanguage } from '../shown-language';
import type { AiDeps } from './ai-deps';
import { executeSteps } from './execution/execute-steps';
import { proposalStatus } from './execution/step-status';
import { signedInIdentity } from './identity';
import { catalog, catalogRecord } from './reads/catalog';
import { clients, verify } from './reads/clients';
import { datasetSchema } from './reads/dataset-schema';
import { freshTable } from './reads/fresh-table';
import { AiReadSession, type ReadDeps } from './reads/read-session';
import { specialDomain } from './reads/special-domains';
import { loadState, policyVersion, saveState } from './state/state-store';
import { buildSteps } from './steps/build-steps';

const reading: ReadDeps = {
  identity: signedInIdentity,
  language: shownLanguage,
  readTable: freshTable,
  verifyClient: verify,
  specialDomain,
};

/** `onChanged` is called after every update of the stored state. */
export const createAiDeps = (onChanged: () => void): AiDeps => ({
  ...reading,
  load: loadState,
  save: saveState,
  onChanged,
  onDeadLetter,
  onClientLost: (listener) =>
    onScopePurge((table, matches) => {
      // Purges of other tables are ignored. The listener gets a predicate, not a list of ids: it
      // can ask of a client and contract pair whether the purge covers it, the contract id taking
      // the place of the row's id.
      if (table !== 'client_contracts') return;
      listener(({ clientId, contractId }) => matches(contractId, { client_id: clientId }));
    }),
  policyVersion,
  datasetSchema,
  clients,
  catalogRecord: (ctx, table, id) => catalogRecord(new AiReadSession(reading, ctx), table, id),
  async catalog(ctx, kind, templateKind, query) {
    // Awaited first, so that a rejection ends the call before the catalog is read.
    await verify(ctx);
    return catalog(new AiReadSession(reading, ctx), kind, templateKind, query);
  },
  buildSteps,
  execute: (proposal, authorize, settle) =>
    executeSteps(proposal, authorize, settle, new AiReadSession(reading, proposal.context)),
  async reconcile(proposal) {
    await verify(proposal.context);
    return proposalStatus(proposal, new AiReadSession(reading, proposal.context));
  },
});
