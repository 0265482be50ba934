import { randomUUID } from 'node:crypto';
import { AiError, requireAi } from '@shared/ai/ai-error';
import {
  type AiChatContext,
  type AiChatReply,
  type AiChatStatus,
  aiChatTurnSchema,
} from '@shared/ai/chat';
import { aiChatViewSchema } from '@shared/ai/chat-view';
import type { AiChatToolAccess } from './chat-tools';
import { type AiChatBinding, type AiChatProvider, runChatTurn } from './chat-turn';

const VIEW_CHANGED = 'Die Ansicht wurde während der Anfrage gewechselt.';

export interface AiChatDeps {
  /** Throws unless a staff member is signed in and the application is unlocked. */
  identity(): unknown;
  enabled(): boolean;
  provider(): AiChatProvider | undefined;
  tools(context: AiChatContext): Promise<AiChatToolAccess>;
}

/** Replaced as a whole by every cancel, so whatever still holds the old one knows it is stale. */
interface Generation {
  binding?: AiChatBinding;
  running?: AbortController | undefined;
}

/** The chat of each window page (its owner): one bound view, at most one running turn. */
export class AiChatService {
  readonly #owners = new Map<number, Generation>();

  constructor(private readonly deps: AiChatDeps) {}

  status(): AiChatStatus {
    this.deps.identity();
    const enabled = this.deps.enabled();
    return { enabled, status: enabled && this.deps.provider() ? 'ready' : 'not_configured' };
  }

  async prepare(owner: number, view: unknown): Promise<AiChatContext> {
    this.#requireAvailable();
    const { tabId: _, ...described } = aiChatViewSchema.parse(view);
    this.cancel(owner);
    const generation: Generation = {};
    this.#owners.set(owner, generation);
    const context = { id: randomUUID(), ...described };
    const tools = await this.deps.tools(context);
    requireAi(this.#owners.get(owner) === generation, 'context_changed', VIEW_CHANGED);
    generation.binding = { context, tools };
    return context;
  }

  async send(owner: number, input: unknown): Promise<AiChatReply> {
    this.#requireAvailable();
    const turn = aiChatTurnSchema.parse(input);
    const generation = this.#owners.get(owner);
    requireAi(generation?.binding?.context.id === turn.contextId, 'context_changed', VIEW_CHANGED);
    requireAi(!generation.running, 'busy', 'Es läuft bereits eine KI-Anfrage.');
    const provider = this.deps.provider();
    requireAi(provider, 'not_configured', 'Der KI-Zugang ist nicht aktiv.');
    generation.running = new AbortController();
    const { signal } = generation.running;
    return runChatTurn(provider, generation.binding, turn, signal).finally(() => {
      generation.running = undefined;
      signal.throwIfAborted();
    });
  }

  /** With a context id, only while the owner is still bound to that context. */
  cancel(owner: number, expectedContextId?: string): void {
    const generation = this.#owners.get(owner);
    if (expectedContextId && generation?.binding?.context.id !== expectedContextId) return;
    generation?.running?.abort(new AiError('context_changed', VIEW_CHANGED));
    this.#owners.delete(owner);
  }

  dispose(owner: number): void {
    this.cancel(owner);
  }

  clear(): void {
    for (const owner of [...this.#owners.keys()]) this.cancel(owner);
  }

  #requireAvailable(): void {
    requireAi(this.deps.enabled(), 'unsupported', 'Der KI-Chat ist für diese App nicht verfügbar.');
    this.deps.identity();
  }
}
