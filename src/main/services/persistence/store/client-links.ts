import { textOrNull } from '@shared/core/guards';
import type { ClientScope } from '@shared/sdk/schema/table-definition';
import { belongsToCompany, isTableName, TABLES } from '@shared/sdk/schema/tables';
import type { StoreDatabase } from './connection';
import { isMissingTable } from './engine-errors';
import { prepareOnce } from './prepared-statements';
import { type MirrorRow, parseRow } from './rows';
import { storedChildren } from './stored-rows';

/** `shared` belongs to the company as a whole; `unknown` is somebody's, but the link is not here. */
export type Subject = { readonly client: string } | 'shared' | 'unknown';

const MESSAGES = 'chat_messages';
const PARTICIPANTS = 'chat_conversation_participants';

/** Rows about people that stay here when a client is lost, for which their tables have no scope. */
const PEOPLE: Readonly<Record<string, ClientScope>> = {
  profiles: { client: 'id' },
  [PARTICIPANTS]: { client: 'user_id' },
};

const scopeOf = (table: string): ClientScope | undefined =>
  isTableName(table) ? (PEOPLE[table] ?? TABLES[table].scope) : undefined;

/** Whether the rows are about single clients, though some may be shared by all of them. */
export const isAboutClients = (table: string): boolean =>
  table === MESSAGES || scopeOf(table) !== undefined;

/**
 * Follows a row's links to the client whom it is about. One instance serves one write: it
 * remembers the parents that it looked up.
 */
export class ClientLinks {
  readonly #parents = new Map<string, Subject>();
  readonly #conversations = new Map<string, readonly Subject[]>();

  constructor(private readonly db: StoreDatabase) {}

  subjectsOf(table: string, row: MirrorRow): readonly Subject[] {
    return table === MESSAGES
      ? this.#participants(String(row.conversation_id))
      : [this.#subjectOf(table, row)];
  }

  #participants(conversation: string): readonly Subject[] {
    const known = this.#conversations.get(conversation);
    if (known) return known;
    const stored = storedChildren(this.db, PARTICIPANTS, 'conversation_id', [conversation]);
    const subjects = (stored.get(conversation) ?? []).map((participant) =>
      this.#subjectOf(PARTICIPANTS, participant),
    );
    this.#conversations.set(conversation, subjects);
    return subjects;
  }

  #subjectOf(table: string, row: MirrorRow): Subject {
    const scope = scopeOf(table);
    if (!scope || belongsToCompany(scope, row)) return 'shared';
    // A plan that was made where its contract wasn't known names its author instead of the client.
    const contract = scope.contract && textOrNull(row[scope.contract]);
    const subject = contract ? this.#parent('client_contracts', contract) : 'unknown';
    if (subject !== 'unknown') return subject;
    // Rows that came inside their parents carry their client although the table has no such link.
    const client = textOrNull(row[scope.client ?? 'user_id']) ?? textOrNull(row.user_id);
    if (client) return { client };
    const parent = scope.parent && textOrNull(row[scope.parent[0]]);
    return scope.parent && parent ? this.#parent(scope.parent[1], parent) : 'unknown';
  }

  #parent(table: string, id: string): Subject {
    const key = `${table}:${id}`;
    const known = this.#parents.get(key);
    if (known) return known;
    // Set first, so that rows which point at each other end here.
    this.#parents.set(key, 'unknown');
    const row = this.#read(table, id);
    const subject = row ? this.#subjectOf(table, row) : 'unknown';
    this.#parents.set(key, subject);
    return subject;
  }

  #read(table: string, id: string): MirrorRow | null {
    try {
      const data = prepareOnce(this.db, `SELECT data FROM "${table}" WHERE id = ?`).pluck().get(id);
      return typeof data === 'string' ? parseRow(data) : null;
    } catch (error) {
      if (isMissingTable(error)) return null;
      throw error;
    }
  }
}
