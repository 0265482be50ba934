/*
 * Decides whether a connection may work with a client's data, and takes that right away again. A
 * connection comes first, then a grant that the server has confirmed, then a context that carries
 * the granted scope. `context` checks all three before a request, and `assertStillOpen` repeats
 * the local part after a wait. Changes that narrow access store the new state first and close the
 * matching contexts afterwards, so a request in flight fails at its next check.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { requireAi, requireInput } from '@shared/ai/ai-error';
import { AI_DOMAINS } from '@shared/ai/domain-sources';
import type {
  AiClientContext,
  AiConnection,
  AiGrant,
  AiProposal,
  AiProvider,
  AiState,
} from '@shared/ai/records';
import { aiBrandText } from '@shared/ai/working-instructions';
import { isOneOf } from '@shared/core/guards';
import type { AiDeps, IsLost } from './ai-deps';
import { hash } from './digests';
import { sameIdentity } from './identity';
import { AiReferences } from './references';
import {
  discardOpen,
  expiredAndPruned,
  ofConnections,
  withoutClients,
  withoutInterrupted,
} from './state/transitions';

const CONNECTION_NAMES: Readonly<Record<AiProvider, string>> = {
  integrated: aiBrandText('Quorvandel KI'),
  claude: 'Claude',
  chatgpt: 'ChatGPT',
};

type Scope = Omit<AiGrant, 'domains'>;

export interface ClientReference {
  readonly connectionId: string;
  readonly clientId: string;
  readonly contractId?: string;
}

/**
 * An absent contract equals only another absent one: a grant for the client as a whole doesn't
 * cover one of their contracts.
 */
export const isSameScope = (a: ClientReference, b: ClientReference): boolean =>
  a.connectionId === b.connectionId && a.clientId === b.clientId && a.contractId === b.contractId;

/**
 * Which assistant may work with which client. Connections, grants, proposals and operations are
 * stored; contexts, references and cursors end with the process.
 */
export class AiAccess {
  readonly contexts = new Map<string, AiClientContext>();
  readonly clientRefs = new Map<string, ClientReference>();
  readonly refs = new AiReferences();
  readonly cursorKey = randomBytes(32);
  /**
   * Digests of the identities whose interrupted runs were dealt with. Kept in memory, so that each
   * new process does it once more.
   */
  readonly #recovered = new Set<string>();

  constructor(readonly deps: AiDeps) {}

  // --- stored state --------------------------------------------------------

  state(): AiState {
    const identity = this.deps.identity();
    const stored = this.deps.load();
    let state = expiredAndPruned(stored, Date.now());
    // Only on the first read: a run marked as running is then left over from an earlier process.
    // Later it may be a live one.
    if (!this.#recovered.has(hash(identity))) state = withoutInterrupted(state, identity);
    if (state !== stored) this.deps.save(state);
    // Marked after the save, so that a save that throws leaves the recovery to the next call.
    this.#recovered.add(hash(identity));
    // Never save this result: it lacks the connections of other identities, which `stored` still
    // holds.
    return ofConnections(state, (each) => sameIdentity(each.identity, identity));
  }

  /** Synchronous, so that no two updates interleave. A change that throws stores nothing. */
  update(change: (state: AiState) => AiState): void {
    // Loaded whole and not through `state()`, whose filtered result would erase what belongs to
    // other identities.
    const stored = this.deps.load();
    const state = change(stored);
    if (state === stored) return;
    this.deps.save(state);
    this.deps.onChanged();
  }

  /**
   * Stores nothing itself; the callers spread the result into the state that they return to
   * `update`.
   */
  cancel(state: AiState, matches: (proposal: AiProposal) => boolean): AiState {
    return discardOpen(state, matches, 'scope_changed');
  }

  // --- connections and grants ----------------------------------------------

  connection(id: string, state = this.state()): AiConnection {
    const connection = state.connections.find((each) => each.id === id && !each.revoked);
    requireAi(connection, 'scope_denied', 'Die Verbindung ist nicht aktiv.');
    return connection;
  }

  createConnection(provider: AiProvider): AiConnection {
    const connection: AiConnection = {
      id: randomUUID(),
      provider,
      name: CONNECTION_NAMES[provider],
      identity: this.deps.identity(),
      createdAt: new Date().toISOString(),
      lastUsedAt: null,
      revoked: false,
    };
    this.update((state) => ({ ...state, connections: [...state.connections, connection] }));
    return connection;
  }

  revoke(id: string): void {
    this.connection(id);
    const isOfConnection = ({ connectionId }: ClientReference) => connectionId === id;
    // The spread comes first, so that the lists below replace those of the cancelled state. The
    // connection stays, marked as revoked, but its grants go.
    this.update((state) => ({
      ...this.cancel(state, isOfConnection),
      connections: state.connections.map((each) =>
        each.id === id ? { ...each, revoked: true } : each,
      ),
      grants: state.grants.filter((grant) => !isOfConnection(grant)),
    }));
    this.#closeContexts(isOfConnection);
  }

  async grant(wanted: Scope & { readonly domains: readonly string[] }): Promise<void> {
    const { connectionId, clientId, contractId, domains } = wanted;
    this.connection(connectionId);
    requireInput(
      domains.every((domain) => isOneOf(AI_DOMAINS, domain)),
      'Unbekannter Datenbereich.',
    );
    const grant: AiGrant = { connectionId, clientId, contractId, domains };
    // Without domains it takes access away, which also works offline and after a contract's end.
    const given = domains.length > 0 ? [await this.#verified(grant)] : [];
    // Leaves out the contract on purpose: a new grant for one contract also discards proposals and
    // closes contexts of the client's other contracts.
    const isOfClient = (each: ClientReference) =>
      each.connectionId === connectionId && each.clientId === clientId;
    // Only the grant of the same scope is replaced. With grants for contracts A and B, empty
    // domains for A remove A's grant and keep B's.
    this.update((state) => ({
      ...this.cancel(state, isOfClient),
      grants: [...state.grants.filter((each) => !isSameScope(each, grant)), ...given],
    }));
    this.#closeContexts(isOfClient);
  }

  /**
   * The context serves this one check and is never opened. The connection is looked up again
   * because it may be revoked while the server answers.
   */
  async #verified(grant: AiGrant): Promise<AiGrant> {
    await this.deps.verifyClient(this.newContext(grant, 'Freigabe', randomUUID()));
    this.connection(grant.connectionId);
    return grant;
  }

  grantOf(scope: Scope, state = this.state()): AiGrant | undefined {
    return state.grants.find((grant) => isSameScope(grant, scope));
  }

  // --- client contexts -----------------------------------------------------

  /** Not open until it is put into `contexts`. */
  newContext(scope: AiGrant, purpose: string, scopeRevision: string): AiClientContext {
    const { identity } = this.connection(scope.connectionId);
    const createdAt = new Date().toISOString();
    return { ...scope, id: randomUUID(), identity, purpose, scopeRevision, createdAt };
  }

  /** Runs before every query and every write: the grant must hold and the server must agree. */
  async context(connectionId: string, contextId: string): Promise<AiClientContext> {
    const state = this.state();
    const { identity } = this.connection(connectionId, state);
    const ctx = this.contexts.get(contextId);
    // An unknown id and a context of another connection get the same refusal.
    requireAi(
      ctx?.connectionId === connectionId && sameIdentity(ctx.identity, identity),
      'context_expired',
      'Öffne den Kundenkontext erneut.',
    );
    requireAi(this.#isGranted(ctx, state), 'scope_denied', 'Die Datenfreigabe wurde geändert.');
    const profile = await this.deps.verifyClient(ctx);
    requireAi(profile.id === ctx.clientId, 'scope_denied', 'Kunde nicht mehr zugänglich.');
    this.assertStillOpen(ctx);
    return ctx;
  }

  /** Call after every wait: a grant may be withdrawn while a request waits for the server. */
  assertStillOpen(ctx: AiClientContext): void {
    const state = this.state();
    this.connection(ctx.connectionId, state);
    // Compares the object and not just its id, against state that is read anew.
    requireAi(
      this.contexts.get(ctx.id) === ctx && this.#isGranted(ctx, state),
      'context_changed',
      'Die Datenfreigabe wurde während der Anfrage geändert.',
    );
  }

  closeInternalContext(contextId: string): void {
    this.contexts.delete(contextId);
    this.refs.clear(contextId);
  }

  /** For the end of an account. */
  forgetContexts(): void {
    this.contexts.clear();
    this.clientRefs.clear();
    this.refs.clear();
  }

  /** A client whom the trainer lost, with all that an assistant had of them. */
  forgetClients(isLost: IsLost): void {
    this.update((state) => withoutClients(state, isLost));
    this.#closeContexts(isLost);
  }

  #closeContexts(matches: (ctx: AiClientContext) => boolean): void {
    // A Map allows deletion during iteration; the remaining entries are still visited.
    for (const ctx of this.contexts.values()) if (matches(ctx)) this.closeInternalContext(ctx.id);
  }

  /**
   * The context keeps the domains it was opened with. One with notes and habits fails once only
   * habits are granted; a wider grant leaves it valid.
   */
  #isGranted(ctx: AiClientContext, state: AiState): boolean {
    const grant = this.grantOf(ctx, state);
    return grant !== undefined && ctx.domains.every((domain) => grant.domains.includes(domain));
  }
}
