import { aiErrorCode, requireAi } from '@shared/ai/ai-error';
import type { AiClientContext, AiOperation, AiProposal, AiState } from '@shared/ai/records';
import { logger } from '../../logger';
import type { AiAccess } from './ai-access';
import type { Authorize, DeadLetter, Settle } from './ai-deps';
import { hash } from './digests';
import { writtenRow } from './execution/written-row';
import { patchOperations, patchProposals } from './state/transitions';

const REFUSED = { status: 'failed', error: 'sync_rejected' } as const;

export const inputHashOf = ({ id, revision }: AiProposal): string =>
  hash({ proposal: id, revision });

const operationOf = (state: AiState, id: string) => state.operations.find((each) => each.id === id);

const proposalOf = (state: AiState, operation: AiOperation | undefined) =>
  state.proposals.find(({ id }) => id === operation?.proposalId);

/** Matches the operation only while nothing else, such as a refusal, has moved it on. */
const whileIn = (id: string, status: AiOperation['status']) => (operation: AiOperation) =>
  operation.id === id && operation.status === status;

function approvable(state: AiState, operationId: string, revision: string) {
  const operation = operationOf(state, operationId);
  const proposal = proposalOf(state, operation);
  requireAi(
    operation?.status === 'awaiting_approval' &&
      proposal?.state === 'awaiting_approval' &&
      proposal.revision === revision &&
      Date.parse(proposal.expiresAt) > Date.now(),
    'approval_expired',
    'Diese Freigabe ist nicht mehr gültig.',
  );
  return { operation, proposal };
}

/** Learns from the server what became of the changes that were still being sent. */
export async function reconcileOperations(service: AiAccess): Promise<void> {
  const state = service.state();
  for (const operation of state.operations.filter(({ status }) => status === 'sync_pending')) {
    const proposal = proposalOf(state, operation);
    if (!proposal) continue;
    try {
      // Needs no grant: the trainer must learn the outcome after a revocation, too.
      const status = await service.deps.reconcile(proposal);
      if (status === 'sync_pending') continue;
      const outcome = status === 'failed' ? REFUSED : { status };
      service.update((now) => patchOperations(now, whileIn(operation.id, 'sync_pending'), outcome));
    } catch {
      // The next reconciliation tries again.
    }
  }
}

/** Runs what the trainer approved, one approval at a time, and follows it to the server. */
export class Approvals {
  #approvalTail: Promise<unknown> = Promise.resolve();

  constructor(private readonly service: AiAccess) {}

  approve(operationId: string, revision: string): Promise<AiOperation> {
    const run = this.#approvalTail.then(() => this.#performApproval(operationId, revision));
    this.#approvalTail = run.catch(() => undefined);
    return run;
  }

  reject(operationId: string): void {
    const operation = operationOf(this.service.state(), operationId);
    requireAi(operation?.status === 'awaiting_approval', 'not_found', 'Vorgang nicht verfügbar.');
    this.service.update((state) =>
      patchProposals(
        patchOperations(state, ({ id }) => id === operationId, { status: 'rejected' }),
        ({ id }) => id === operation.proposalId,
        { state: 'discarded' },
      ),
    );
  }

  /** A final refusal leaves nothing in the outbox that a reconciliation could find. */
  failRefused(letter: DeadLetter): void {
    const wroteRow = (state: AiState, operation: AiOperation) =>
      (operation.status === 'running' || operation.status === 'sync_pending') &&
      (proposalOf(state, operation)?.steps ?? [])
        .map(writtenRow)
        .some(({ table, id }) => table === letter.table && id === letter.id);
    try {
      this.service.update((state) =>
        patchOperations(state, (operation) => wroteRow(state, operation), REFUSED),
      );
    } catch (error) {
      logger.warn('[AI] A refused change could not be recorded:', error);
    }
  }

  async #performApproval(operationId: string, revision: string): Promise<AiOperation> {
    const { service } = this;
    const { operation, proposal } = approvable(service.state(), operationId, revision);
    if (!service.contexts.has(operation.contextId)) {
      requireAi(
        hash(service.grantOf(operation)) === proposal.context.scopeRevision,
        'approval_expired',
        'Die Freigabe wurde seit diesem Vorschlag geändert.',
      );
      // Contexts end with the process; the proposal keeps a copy.
      service.contexts.set(operation.contextId, { ...proposal.context, id: operation.contextId });
    }
    const ctx = await service.context(operation.connectionId, operation.contextId);
    requireAi(
      service.deps.policyVersion(ctx) === proposal.policyVersion,
      'approval_expired',
      'Die Gesundheitsdatenfreigabe wurde geändert.',
    );
    requireAi(
      inputHashOf(proposal) === operation.inputHash,
      'version_conflict',
      'Vorschlag geändert.',
    );
    service.update((state) => {
      // The trainer may have rejected it during the server check.
      approvable(state, operationId, revision);
      return patchOperations(state, ({ id }) => id === operationId, { status: 'running' });
    });
    await this.#execute(operation, proposal, ctx);
    const outcome = operationOf(service.deps.load(), operationId);
    requireAi(outcome, 'context_changed', 'Konto geändert.');
    return outcome;
  }

  /** A failure ends in the operation's status and is not thrown. */
  async #execute(operation: AiOperation, proposal: AiProposal, ctx: AiClientContext) {
    const { service } = this;
    const isRunning = whileIn(operation.id, 'running');
    // The assistant may have closed its client by now. A changed health consent has ended the run.
    const authorize: Authorize = () => {
      const state = service.state();
      requireAi(
        state.operations.some(isRunning) &&
          hash(service.grantOf(operation, state)) === proposal.context.scopeRevision,
        'scope_denied',
        'Die Ausführungsfreigabe wurde geändert.',
      );
      return ctx;
    };
    const end = (outcome: Partial<AiOperation>, result: Partial<AiProposal>) =>
      service.update((now) =>
        patchProposals(
          patchOperations(now, isRunning, outcome),
          ({ id, steps }) => id === proposal.id && steps.length > 0,
          result,
        ),
      );
    const settle: Settle = (status, steps) =>
      end({ status, completedStepIds: steps.map(({ id }) => id) }, { state: 'applied', steps });
    try {
      await service.deps.execute(proposal, authorize, settle);
    } catch (failure) {
      logger.warn(`[AI] Applying ${proposal.action} failed:`, failure);
      end({ status: 'failed', error: aiErrorCode(failure) }, { state: 'discarded' });
    }
  }
}
