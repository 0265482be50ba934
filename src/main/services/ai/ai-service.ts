/*
 * Puts access, tool calls and approvals behind one object. Tool calls go to the dispatcher and
 * decisions to `Approvals`, both of which work on this instance and its inherited state. Refused
 * writes and lost clients arrive through listeners, which `dispose` removes.
 */
import { requireAi } from '@shared/ai/ai-error';
import type { AiOperation, AiToolResult } from '@shared/ai/records';
import { type Release, releaseAll } from '@shared/core/release';
import { AiAccess } from './ai-access';
import type { AiDeps } from './ai-deps';
import { Approvals, reconcileOperations } from './approvals';
import { clientRef } from './tools/context-tools';
import { callTool } from './tools/dispatcher';

/** Serves desktop assistants, the built-in chat and the windows. */
export class AiService extends AiAccess {
  /**
   * Set up right after `super()` returns, thus before the listeners that use it are registered.
   */
  readonly #approvals = new Approvals(this);
  readonly dispose: Release;

  constructor(deps: AiDeps) {
    super(deps);
    this.dispose = releaseAll([
      deps.onDeadLetter((letter) => this.#approvals.failRefused(letter)),
      deps.onClientLost((isLost) => this.forgetClients(isLost)),
    ]);
  }

  /**
   * An inactive or foreign connection rejects, whereas a refusal by the tool itself comes back as
   * a result.
   */
  async openIntegratedContext(
    connectionId: string,
    clientId: string,
    contractId: string,
  ): Promise<AiToolResult> {
    const { provider } = this.connection(connectionId);
    requireAi(provider === 'integrated', 'scope_denied', 'Ungültige interne KI-Verbindung.');
    const scope = { connectionId, clientId, contractId };
    // The tool takes references, not ids. Without a grant for this exact scope, `domains` is
    // undefined.
    return this.call(connectionId, 'qv_open_client', {
      client_ref: clientRef(this, { connectionId, clientId }),
      contract_ref: clientRef(this, scope),
      access_profile: 'selected',
      domains: this.grantOf(scope)?.domains,
      purpose: 'Integrierter KI-Chat',
    });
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
    // Calls the imported function, not this method.
    return reconcileOperations(this);
  }
}
