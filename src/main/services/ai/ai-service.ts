import { randomUUID } from 'node:crypto';
import { requireAi } from '@shared/ai/ai-error';
import type { AiOperation, AiToolResult } from '@shared/ai/records';
import { type Release, releaseAll } from '@shared/core/release';
import { AiAccess } from './ai-access';
import type { AiDeps } from './ai-deps';
import { Approvals, reconcileOperations } from './approvals';
import { callTool } from './tools/dispatcher';

/** Serves desktop assistants, the built-in chat and the windows. */
export class AiService extends AiAccess {
  readonly #approvals = new Approvals(this);
  readonly dispose: Release;

  constructor(deps: AiDeps) {
    super(deps);
    this.dispose = releaseAll([
      deps.onDeadLetter((letter) => this.#approvals.failRefused(letter)),
      deps.onClientLost((isLost) => this.forgetClients(isLost)),
    ]);
  }

  async openIntegratedContext(
    connectionId: string,
    clientId: string,
    contractId: string,
  ): Promise<AiToolResult> {
    const { provider } = this.connection(connectionId);
    requireAi(provider === 'integrated', 'scope_denied', 'Ungültige interne KI-Verbindung.');
    const grant = this.grantOf({ connectionId, clientId, contractId });
    requireAi(grant?.domains.length, 'scope_denied', 'Gib die Kundendaten zuerst frei.');
    const [client_ref, contract_ref] = [randomUUID(), randomUUID()];
    this.clientRefs.set(client_ref, { connectionId, clientId });
    this.clientRefs.set(contract_ref, { connectionId, clientId, contractId });
    try {
      return await this.call(connectionId, 'qv_open_client', {
        client_ref,
        contract_ref,
        access_profile: 'selected',
        domains: grant.domains,
        purpose: 'Integrierter KI-Chat',
      });
    } finally {
      this.clientRefs.delete(client_ref);
      this.clientRefs.delete(contract_ref);
    }
  }

  /** Never rejects: a refusal is a result with the status `error`. */
  call(connectionId: string, tool: string, args: unknown): Promise<AiToolResult> {
    return callTool(this, connectionId, tool, args);
  }

  approve(operationId: string, revision: string): Promise<AiOperation> {
    return this.#approvals.approve(operationId, revision);
  }

  reject(operationId: string): void {
    this.#approvals.reject(operationId);
  }

  reconcileOperations(): Promise<void> {
    return reconcileOperations(this);
  }
}
