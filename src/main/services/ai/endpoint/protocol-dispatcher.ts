/*
 * Answers a connector's JSON-RPC messages. `dispatch` checks the envelope, the secret, the lock
 * and the connection in this order before a method runs; tool calls go on to the `AiService`, the
 * other methods are answered here. A malformed envelope rejects, while a failure after that
 * becomes an error object under the request's id.
 */
import { AiError, requireAi } from '@shared/ai/ai-error';
import { aiPrompts } from '@shared/ai/starter-prompts';
import { AI_WORKING_INSTRUCTIONS } from '@shared/ai/working-instructions';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { asRecord, isOneOf, isText, type UnknownRecord } from '@shared/core/guards';
import { z } from 'zod';
import type { AiService } from '../ai-service';
import { assertUnlocked } from '../identity';
import { aiToolDefinitions } from '../tools/definitions';
import type { PipeProtocol } from './ai-pipe';
import { isSecretOf } from './connection-secrets';

/** The newest first. What we use of the protocol is the same in all of them. */
const PROTOCOL_VERSIONS = ['2025-11-25', '2025-06-18', '2025-03-26', '2024-11-05'] as const;

/**
 * This one lies in the range that JSON-RPC leaves to servers; the three below are its predefined
 * codes.
 */
const REFUSED = -32000;
const METHOD_NOT_FOUND = -32601;
const INVALID_PARAMS = -32602;
const INTERNAL_ERROR = -32603;

const requestSchema = z.object({
  connectionId: z.guid(),
  secret: z.string(),
  message: z.object({
    id: z.union([z.string(), z.number()]),
    method: z.string(),
    params: z.unknown().optional(),
  }),
});

class ProtocolError extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

/**
 * Only messages of the two known error classes reach the connector; other errors get a fixed text,
 * so that internal details stay inside. An `AiError` keeps its own code in `data`, as its JSON-RPC
 * code is the same for all of them.
 */
function errorOf(error: unknown) {
  if (error instanceof ProtocolError) return { code: error.code, message: error.message };
  return error instanceof AiError
    ? { code: REFUSED, message: error.message, data: { code: error.code } }
    : { code: INTERNAL_ERROR, message: 'Die Anfrage konnte nicht bearbeitet werden.' };
}

/** Authenticates a connector's request and serves it as the Model Context Protocol. */
export class AiProtocolDispatcher implements PipeProtocol {
  constructor(private readonly service: AiService) {}

  async dispatch(request: unknown): Promise<unknown> {
    // Outside the `try`: without a valid envelope there is no id to answer to, so the pipe gets
    // the rejection and drops the connection.
    const { connectionId, secret, message } = requestSchema.parse(request);
    const head = { jsonrpc: '2.0', id: message.id };
    try {
      // The secret first: without it nobody learns whether the application is locked or in use.
      const isProven = await isSecretOf(connectionId, secret);
      requireAi(isProven, 'scope_denied', 'Die Verbindung ist nicht aktiv.');
      assertUnlocked();
      this.service.connection(connectionId);
      // `tools/call` gives a promise. Awaiting it inside the `try` turns its rejection into an
      // error answer too.
      const result = await this.#serve(connectionId, message.method, asRecord(message.params));
      return { ...head, result };
    } catch (error) {
      return { ...head, error: errorOf(error) };
    }
  }

  #serve(connectionId: string, method: string, params: UnknownRecord): unknown {
    switch (method) {
      // A requested version is kept if it's in the list; otherwise the newest is offered, for
      // instance when the client names none.
      case 'initialize':
        return {
          protocolVersion: isOneOf(PROTOCOL_VERSIONS, params.protocolVersion)
            ? params.protocolVersion
            : PROTOCOL_VERSIONS[0],
          capabilities: { tools: {}, prompts: {} },
          serverInfo: {
            name: BRAND_CONFIG.flavorId,
            title: BRAND_CONFIG.appName,
            version: '1.0.0',
          },
          instructions: AI_WORKING_INSTRUCTIONS,
        };
      case 'ping':
        return {};
      case 'tools/list':
        return { tools: aiToolDefinitions() };
      case 'tools/call':
        return this.#callTool(connectionId, params);
      case 'prompts/list':
        // The listing leaves out the text, which `prompts/get` delivers.
        return { prompts: aiPrompts().map(({ text: _, ...listed }) => listed) };
      case 'prompts/get':
        return promptNamed(params.name);
      default:
        throw new ProtocolError(METHOD_NOT_FOUND, 'Unbekannte Methode.');
    }
  }

  async #callTool(connectionId: string, { name, arguments: args = {} }: UnknownRecord) {
    if (!isText(name)) throw new ProtocolError(INVALID_PARAMS, 'Der Werkzeugname fehlt.');
    const result = await this.service.call(connectionId, name, args);
    // Sent twice, as text and as structured data. A result with the status `error` is still a
    // successful JSON-RPC answer, marked by `isError`; just what is thrown becomes a JSON-RPC
    // error.
    return {
      content: [{ type: 'text', text: JSON.stringify(result) }],
      structuredContent: result,
      ...(result.status === 'error' && { isError: true }),
    };
  }
}

function promptNamed(name: unknown) {
  const prompt = aiPrompts().find((each) => each.name === name);
  if (!prompt) throw new ProtocolError(INVALID_PARAMS, 'Unbekannter Prompt.');
  const { title, text } = prompt;
  return { description: title, messages: [{ role: 'user', content: { type: 'text', text } }] };
}
