/*
 * Sends the chat's requests to the server's endpoints and checks the shape of what the account,
 * settings and context routes return. Reading the account stores the identity for which it was
 * ready, and `provider` compares that with the current identity at each use, so another identity
 * finds the chat closed until its own account is read. Saving settings clears the stored identity
 * too, so the account must be read again before the next completion. Completions come back
 * unparsed, and the caller validates them.
 */
import { randomUUID } from 'node:crypto';
import { requireAi } from '@shared/ai/ai-error';
import {
  type AiChatAccount,
  type AiChatContext,
  type AiChatStatus,
  aiChatAccountSchema,
  aiChatSettingsSchema,
} from '@shared/ai/chat';
import type { AiCompletionMessage } from '@shared/ai/chat-completion';
import type { AiIdentity } from '@shared/ai/records';
import { parseJson, textOrNull } from '@shared/core/guards';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { type ZodType, z } from 'zod';
import { callEndpoint } from '../../sdk/call-endpoint';
import { ContractsApiError } from '../../sdk/contracts-api-error';
import type { AiChatToolDefinition } from './chat-tools';

const COMPLETION_TIMEOUT_MS = 115_000;
/**
 * Exactly 64 lowercase hex digits: a shorter value or one with capitals fails. It checks the
 * context route's answer and, later, the same revision when a completion sends it back.
 */
const revisionSchema = z.string().regex(/^[0-9a-f]{64}$/);

export interface AiCompletionRequest {
  readonly context: AiChatContext;
  readonly language: string;
  readonly messages: readonly AiCompletionMessage[];
  readonly tools: readonly AiChatToolDefinition[];
  /** JSON of the grant's revision and the server's privacy revision. */
  readonly permissionRevision: string;
}

/** Like an `AiError`, but its code may be any reason that the server gives. */
export class AiCompletionError extends Error {
  readonly code: string;

  /**
   * Status 413 wins over a reason in the details. Otherwise the server's reason becomes the code,
   * with `source_unavailable` where no reason is given.
   */
  constructor({ status, details }: ContractsApiError) {
    super('Die KI-Anfrage konnte nicht abgeschlossen werden.');
    this.code =
      status === 413 ? 'context_too_large' : (textOrNull(details?.reason) ?? 'source_unavailable');
  }
}

/** A malformed response is a server error, and must not pass for the user's invalid input. */
export function parseResponse<Data>(schema: ZodType<Data>, response: unknown): Data {
  const parsed = schema.safeParse(response);
  requireAi(parsed.success, 'source_unavailable', 'Der KI-Chat ist nicht verfügbar.');
  return parsed.data;
}

/** The server's chat routes. Completions run only after the account was read as ready. */
export class AiChatGateway {
  #readyScope: string | null = null;
  /**
   * Keyed by the request object itself, not its content, so an equal copy would start a new turn.
   * An entry can go once its request is no longer in use.
   */
  readonly #turnIds = new WeakMap<AiCompletionRequest, string>();

  constructor(private readonly identity: () => AiIdentity) {}

  provider(): this | undefined {
    return this.#readyScope === this.#scope() ? this : undefined;
  }

  /** Returns the revision of what the server allows the model to see in this context. */
  async context(chatContext: AiChatContext): Promise<string> {
    const response = await callEndpoint(ApiEndpoints.aIChatContext, { body: chatContext });
    return parseResponse(z.object({ revision: revisionSchema }), response).revision;
  }

  async account(): Promise<AiChatAccount> {
    // Taken before the call, so that an answer arriving after a change of identity throws below
    // instead of marking the new identity as ready.
    const scope = this.#scope();
    const response = await callEndpoint(ApiEndpoints.aIChatAccount);
    const account = parseResponse(aiChatAccountSchema, response);
    requireAi(scope === this.#scope(), 'context_changed', 'Das Konto wurde geändert.');
    this.#readyScope = account.reason === 'ready' ? scope : null;
    return account;
  }

  async status(): Promise<AiChatStatus> {
    try {
      const { reason } = await this.account();
      return { enabled: true, status: reason === 'ready' ? 'ready' : 'not_configured', reason };
    } catch (error) {
      // Any failure closes the chat, including those that are thrown on. Only 404 and 503 turn
      // into a status; a 500, for example, still reaches the caller as an error.
      this.#readyScope = null;
      const isAbsent = error instanceof ContractsApiError && [404, 503].includes(error.status);
      if (!isAbsent) throw error;
      return { enabled: true, status: 'not_configured', reason: 'not_configured' };
    }
  }

  async configure(settings: unknown): Promise<AiChatAccount> {
    const body = aiChatSettingsSchema.parse(settings);
    // Invalid settings throw before this line and leave readiness as it was. Once the call starts,
    // completions stay closed even if it fails.
    this.#readyScope = null;
    const response = await callEndpoint(ApiEndpoints.aIChatConfigure, { body });
    return parseResponse(aiChatAccountSchema, response);
  }

  /** Completing the same request object again continues its turn. */
  async complete(request: AiCompletionRequest, signal: AbortSignal): Promise<unknown> {
    requireAi(this.provider(), 'not_configured', 'Der KI-Zugang ist nicht aktiv.');
    const turnId = this.#turnIds.get(request) ?? randomUUID();
    this.#turnIds.set(request, turnId);
    const { permissionRevision, ...rest } = request;
    // Only the privacy half goes into the body; the grant half stays here. A revision that lacks
    // it throws before anything is sent.
    const { privacy } = z.object({ privacy: revisionSchema }).parse(parseJson(permissionRevision));
    return callEndpoint(ApiEndpoints.aIChatCompletions, {
      body: { ...rest, privacyRevision: privacy, requestId: randomUUID(), turnId },
      signal,
      timeoutMs: COMPLETION_TIMEOUT_MS,
    }).catch((error: unknown) => {
      // Other errors, such as an abort, keep their identity for the caller.
      throw error instanceof ContractsApiError ? new AiCompletionError(error) : error;
    });
  }

  /**
   * Serialised so that two identity objects with the same content compare as equal.
   */
  #scope(): string {
    return JSON.stringify(this.identity());
  }
}
