import { messageOr } from '@shared/core/failure-text';
import { failedResponse, type IpcResponse } from '@shared/core/ipc-response';
import { entityChannels, tableOfEntity } from '@shared/sdk/entity-channels';
import { logger } from '../../logger';
import { desktop } from '../../platform/current';
import { mainSdkService } from '../sdk/main-sdk-service';
import { SESSION_CHANGED } from './entity-pages';
import { type ServedVerb, servedVerbs } from './entity-verbs';
import { untrustedSender } from './failure';
import { measuredIpcHandle } from './measured-ipc-handle';
import { isTrustedSender } from './trusted-sender';

/** Every verb that an entity's channel can end in. Registration clears them all. */
const SDK_ENTITY_VERBS = [
  'create',
  'get',
  'getAll',
  'getPage',
  'getPageAdvanced',
  'update',
  'delete',
  'sync',
  'query',
  'count',
  'bulkCreate',
  'bulkUpdate',
  'bulkDelete',
] as const;

const SERVED_VERBS = Object.keys(servedVerbs) as ServedVerb[];

export type SdkEntityVerb = (typeof SDK_ENTITY_VERBS)[number];

export interface SdkEntityChannel {
  readonly table: string;
  readonly channel: string;
  /** Those that a handler of the entity's own serves; the generic one never touches them. */
  readonly bespokeVerbs: readonly SdkEntityVerb[];
}

const sdkEntityChannels = (): readonly SdkEntityChannel[] =>
  entityChannels.map((channel) => ({ table: tableOfEntity(channel), channel, bespokeVerbs: [] }));

/** Serves the rows of one table to the pages, always for the account that is signed in now. */
export class SdkEntityIpcHandler {
  constructor(
    private readonly tableName: string,
    private readonly channelName: string,
    private readonly bespokeVerbs: readonly SdkEntityVerb[] = [],
  ) {
    // Loads what earlier sessions left to be sent, before the first request asks for it.
    mainSdkService.getOfflineRepo(tableName);
  }

  /** Never kept: sign-in and sign-out replace the repositories while handlers live on. */
  private get repo() {
    return mainSdkService.getOfflineRepo(this.tableName);
  }

  registerHandlers(): void {
    this.removeChannels(SDK_ENTITY_VERBS);
    for (const verb of this.generic(SERVED_VERBS)) {
      measuredIpcHandle(`${this.channelName}:${verb}`, (sender, ...args) =>
        isTrustedSender(sender) ? this.respond(verb, args) : untrustedSender,
      );
    }
    logger.debug(`[SdkEntityIpcHandler] Registered handlers for: ${this.channelName}`);
  }

  unregisterHandlers(): void {
    this.removeChannels(SERVED_VERBS);
    logger.debug(`[SdkEntityIpcHandler] Unregistered handlers for: ${this.channelName}`);
  }

  private generic<Verb extends SdkEntityVerb>(verbs: readonly Verb[]): readonly Verb[] {
    return verbs.filter((verb) => !this.bespokeVerbs.includes(verb));
  }

  private removeChannels(verbs: readonly SdkEntityVerb[]): void {
    for (const verb of this.generic(verbs))
      desktop().requests.removeHandler(`${this.channelName}:${verb}`);
  }

  /** The result belongs to the account that requested it, and to no other. */
  private async respond(verb: ServedVerb, args: readonly unknown[]): Promise<IpcResponse> {
    try {
      // The mirror may outlive a session.
      if (!mainSdkService.getUserId()) throw new Error('SDK not initialized');
      const { repo } = this;
      const response = await this.run(verb, repo, args);
      return repo.isDisposed() || this.repo !== repo
        ? { success: false, error: SESSION_CHANGED }
        : response;
    } catch (error) {
      return failedResponse(error, messageOr(error, `Failed to access ${this.channelName}`));
    }
  }

  private async run(
    verb: ServedVerb,
    repo: SdkEntityIpcHandler['repo'],
    args: readonly unknown[],
  ): Promise<IpcResponse> {
    const entity = this.channelName;
    const { run, failure } = servedVerbs[verb];
    try {
      return { success: true, data: await run({ entity, table: this.tableName, repo }, ...args) };
    } catch (error) {
      logger.error(`[${entity}:${verb}] Error:`, error);
      return failedResponse(error, messageOr(error, failure(entity)));
    }
  }
}

/** Serves every entity. One that fails to register leaves the others working. */
export function registerSdkEntityHandlers(): ReadonlyMap<string, SdkEntityIpcHandler> {
  const registered = new Map<string, SdkEntityIpcHandler>();
  const failed: string[] = [];
  for (const { table, channel, bespokeVerbs } of sdkEntityChannels()) {
    try {
      const handler = new SdkEntityIpcHandler(table, channel, bespokeVerbs);
      handler.registerHandlers();
      registered.set(channel, handler);
    } catch (error) {
      failed.push(channel);
      logger.error(
        `[SdkEntityIpcHandler] Failed to register "${channel}" (table: ${table}):`,
        error,
      );
    }
  }
  if (failed.length > 0) {
    logger.error(
      `[SdkEntityIpcHandler] ${registered.size} OK, ${failed.length} FAILED:`,
      failed.join(', '),
    );
  } else {
    logger.info(
      `[SdkEntityIpcHandler] All ${registered.size} entity handlers registered successfully`,
    );
  }
  return registered;
}
