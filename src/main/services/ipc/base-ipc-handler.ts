import type { IpcResponse } from '@shared/bridge/ipc-response';
import { failureText } from '@shared/core/failure-text';
import { failedResponse } from './failure';

/**
 * A family of request channels. Handlers are built once and live as long as the process, so
 * they keep no account state: each request reads the current identity anew.
 */
export abstract class BaseIpcHandler<Persistence = unknown, ServerSync = unknown> {
  constructor(
    protected readonly persistence: Persistence,
    protected readonly serverSync: ServerSync,
  ) {}

  /** Removes the family's earlier handlers, then registers all of its channels. */
  abstract registerHandlers(): void;

  /** Answers an envelope whatever happens; `errorMessage` labels a failure. */
  protected async executeHandler<T>(
    operation: () => Promise<T>,
    errorMessage: string,
  ): Promise<IpcResponse<T>> {
    try {
      return { success: true, data: await operation() };
    } catch (error) {
      return failedResponse(error, `${errorMessage}: ${this.formatError(error)}`);
    }
  }

  protected formatError(error: unknown): string {
    return failureText(error);
  }
}
