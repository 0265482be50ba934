import { failureText } from '@shared/core/failure-text';
import { asRecord, textOrNull } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { finiteOrNull } from '@shared/core/numbers';
import { type StudioCommand, studioInstanceSchema } from '@shared/programs/studio-protocol';
import { broadcast } from '../../broadcast';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { contractOfStudioWork } from '../../persistence/scope/studio-work';
import { sdkStorage } from '../../persistence/sdk-storage';
import { STUDIO_COMMANDS } from '../../persistence/store/queue-tables';
import { authedFetchV2 } from '../../sdk/authed-fetch';
import { ContractsApiError } from '../../sdk/contracts-api-error';
import { LocalTable } from '../../sdk/local-table';
import { retryDelayWithServerFloor, waitUntil } from '../../sdk/retry-delay';
import { isFinalRefusal } from '../final-refusal';
import { announceDroppedProgram } from './dropped-program';
import { followServer, unsavedPrograms } from './studio-drafts';
import {
  assertBounded,
  contextChanged,
  idPath,
  isSignedInAs,
  type StudioIdentity,
  scopeIdentity,
} from './studio-scope';

const MAX_WAIT_MS = 60_000;

export const queuedCommands = new LocalTable<StudioCommand>(STUDIO_COMMANDS);

const identityOf = ({ owner_id, company_id }: StudioCommand): StudioIdentity => ({
  user: owner_id,
  company: company_id,
});

/** The template or instance that a command is about: its route without the action. */
const subjectOf = ({ path }: StudioCommand) =>
  /^.*\/program-\w+(?:\/[^/]+)?/.exec(path)?.[0] ?? path;

function afterFailure(command: StudioCommand, error: unknown): StudioCommand {
  const ownWaitMs = Math.min(MAX_WAIT_MS, 2000 * 2 ** command.attempts);
  const waitMs = retryDelayWithServerFloor(ownWaitMs, finiteOrNull(asRecord(error).retryAfterMs));
  return { ...command, attempts: command.attempts + 1, next_attempt_at: Date.now() + waitMs };
}

/** Without its words, which the program's draft keeps. */
export const droppedCommand = (command: StudioCommand) => ({
  id: command.id,
  table: subjectOf(command).includes('/program-templates')
    ? ('program_templates' as const)
    : ('client_plan_instances' as const),
  name: textOrNull(asRecord(jsonRecord(command.body).source).name),
  contract: contractOfStudioWork(command),
  changedAt: command.updated_at,
});

/** Nobody waits for a replay, so its refusal has to be announced. */
function announceRefusal(command: StudioCommand, error: unknown): void {
  const code = textOrNull(asRecord(error).code) ?? 'rejected';
  announceDroppedProgram(droppedCommand(command), { code, message: failureText(error) });
}

/** The dialog that assigned it has long been closed, and its client has nothing before the draft is published. */
function announceAssignment(command: StudioCommand, response: unknown): void {
  const { data: instance } = studioInstanceSchema.safeParse(asRecord(response).instance);
  const contractId = contractOfStudioWork(command) ?? '';
  const clientId = mirrorReader.get('client_contracts', contractId)?.client_id;
  if (!command.path.endsWith('/program-instances') || !instance || !clientId) return;
  const { id: instanceId, source } = instance;
  broadcast('onProgramAssigned', { clientId, contractId, instanceId, name: source.name });
}

/**
 * Every write of the studio. A command is stored before it leaves and removed after the response,
 * so that a crash or a lost connection in between repeats it under the same operation id.
 */
class StudioCommands {
  readonly #inFlight = new Map<string, Promise<unknown>>();
  #draining: Promise<void> | null = null;

  async command(
    scope: string,
    path: string,
    method: StudioCommand['method'],
    input: { readonly operation_id: string },
  ): Promise<unknown> {
    const { user, company } = scopeIdentity(scope);
    const id = idPath(input.operation_id);
    const content = { owner_id: user, company_id: company, path, body: assertBounded(input) };
    const known = queuedCommands.get(id);
    if (known && Object.entries(content).some(([name, value]) => asRecord(known)[name] !== value)) {
      throw new ContractsApiError('Operation content changed', 409, 'operation_conflict');
    }
    const queuedAt = { updated_at: this.#timeOfNext(), attempts: 0 };
    const command = { id, method, ...content, ...queuedAt, ...known, next_attempt_at: 0 };
    queuedCommands.put(command);
    return this.#send(command);
  }

  /** After all that wait already, also when the clock has been set back since. */
  #timeOfNext(): string {
    const newest = Date.parse(this.pending().at(-1)?.updated_at ?? '') || 0;
    return new Date(Math.max(Date.now(), newest + 1)).toISOString();
  }

  /** The signed-in user's, oldest first. */
  pending(scope?: string): StudioCommand[] {
    const company = scope === undefined ? undefined : scopeIdentity(scope).company;
    return queuedCommands
      .all()
      .filter((command) => isSignedInAs(identityOf(command)))
      .filter((command) => company === undefined || command.company_id === company)
      .sort((a, b) => Date.parse(a.updated_at) - Date.parse(b.updated_at));
  }

  /** Programs that were edited, but not saved to the server: only the user can send them. */
  countUnsaved(): number {
    const queued = this.pending().map(({ path }) => path);
    return unsavedPrograms().filter((id) => !queued.some((path) => path.includes(id))).length;
  }

  /** Also hastens the earlier commands that it waits behind. */
  async retry(scope: string, operationId: string): Promise<void> {
    await this.#draining;
    const pending = this.pending(scope);
    const wanted = pending.find(({ id }) => id === operationId);
    if (!wanted) return;
    for (const command of pending.filter((other) => subjectOf(other) === subjectOf(wanted))) {
      queuedCommands.put({ ...command, next_attempt_at: 0 });
    }
    await this.drain();
  }

  /** Replays what is due. A call during a drain joins it. */
  drain(): Promise<void> {
    this.#draining ??= this.#replayDue().finally(() => {
      this.#draining = null;
    });
    return this.#draining;
  }

  async #replayDue(): Promise<void> {
    // A command that overtook an earlier one of its subject would meet the wrong revision.
    const waiting = new Set<string>();
    for (const { id } of this.pending()) {
      const command = queuedCommands.get(id);
      if (!command || !isSignedInAs(identityOf(command))) continue;
      const isDue = waitUntil(command.next_attempt_at) === 0 && !this.#inFlight.has(id);
      if (isDue && !waiting.has(subjectOf(command))) {
        await this.#send(command).then(
          (response) => announceAssignment(command, response),
          (error) => isFinalRefusal(error) && announceRefusal(command, error),
        );
      }
      if (queuedCommands.get(id)) waiting.add(subjectOf(command));
    }
  }

  #send(command: StudioCommand): Promise<unknown> {
    const sending =
      this.#inFlight.get(command.id) ??
      this.#deliver(command).finally(() => {
        this.#inFlight.delete(command.id);
        broadcast('onProgramStudioChanged');
      });
    this.#inFlight.set(command.id, sending);
    return sending;
  }

  async #deliver(command: StudioCommand): Promise<unknown> {
    const { id, path, method, body } = command;
    const identity = identityOf(command);
    const response = await authedFetchV2(path, { method, body }).catch((error) => {
      // A scope purge or a sign-out may have taken the row, which must not come back.
      if (isSignedInAs(identity) && queuedCommands.get(id)) {
        if (isFinalRefusal(error)) queuedCommands.remove(id);
        else queuedCommands.put(afterFailure(command, error));
      }
      throw error;
    });
    if (!isSignedInAs(identity)) throw contextChanged();
    sdkStorage.atomicWrite(() => {
      queuedCommands.remove(id);
      followServer(identity, response, method === 'PUT');
    });
    return response;
  }
}

export const studioCommands = new StudioCommands();
