/*
 * Answers who takes part in which conversation, and starts conversations and adds people to them.
 * `enter` is the gate for a single conversation, and `administer` narrows it to the admins of a
 * group. `direct` looks for a conversation that both people share and otherwise falls back on
 * `create`, which adds everybody through `join`. A participant row that is not active counts as
 * departed: the lookups pass over it, and `join` revives it.
 */
import { badRequest, forbidden, notFound, Refusal } from '../http/refusal';
import type { Caller } from '../people/caller';
import type { Database } from '../tables/database';
import type { Row } from '../tables/stored-table';

export const PARTICIPANTS = 'chat_conversation_participants';

/** A rule of the chat names itself in the message too. */
export const brokenRule = (status: number, rule: string) =>
  new Refusal(status, `chat/${rule}`, `chat/${rule}`);

/** A conversation, and the caller's place in it. */
export interface Membership {
  readonly conversation: Row;
  /**
   * The caller's active participant row, which holds the role and the unread count.
   */
  readonly member: Row;
}

/** Who takes part in which conversation. Keeps nothing but the tables. */
export class Conversations {
  constructor(private readonly database: Database) {}

  members(id: unknown): Row[] {
    return this.database.find(
      PARTICIPANTS,
      (row) => row.conversation_id === id && row.is_active === true,
    );
  }

  /**
   * A participant row can outlast its conversation; the empty list drops such a row from the
   * result.
   */
  of(userId: unknown): Row[] {
    return this.database
      .find(PARTICIPANTS, (row) => row.user_id === userId && row.is_active === true)
      .flatMap((row) => this.database.live('chat_conversations', row.conversation_id) ?? []);
  }

  /**
   * A conversation that is not live gives "not found", one that the caller is not in, or has left,
   * gives "forbidden".
   */
  enter({ userId }: Caller, id: unknown): Membership {
    const conversation = this.database.live('chat_conversations', id);
    if (!conversation) throw notFound('Conversation');
    const member = this.members(id).find(({ user_id }) => user_id === userId);
    if (!member) throw forbidden('Not a participant of this conversation');
    return { conversation, member };
  }

  administer(caller: Caller, id: unknown): Row {
    const { conversation, member } = this.enter(caller, id);
    // This comes before the check of the role: in a direct conversation both are plain members,
    // and the refusal would name the wrong reason.
    if (!conversation.is_group) throw badRequest('This is not a group');
    if (member.role !== 'admin') throw forbidden('Only group admins may do this');
    return conversation;
  }

  isInCompany(userId: unknown, companyId: unknown): boolean {
    // Rows of roles name the person in user_id, contracts in client_id; whichever is present is
    // compared.
    const fits = (row: Row) =>
      (row.user_id ?? row.client_id) === userId && row.company_id === companyId;
    // Staff belong to a company by their role, clients by a contract.
    const ties = ['user_company_roles', 'client_contracts'] as const;
    return ties.some((table) => this.database.find(table, fits).length > 0);
  }

  /** The one conversation of the two; created if need be. */
  direct(caller: Caller, otherId: string): Row {
    if (otherId === caller.userId) throw badRequest('A direct conversation needs two people');
    // Both lists hold active participations only. If either person has left the old conversation,
    // it is not found and a new one is created.
    const theirs = new Set(this.of(otherId).map(({ id }) => id));
    const existing = this.of(caller.userId).find(({ id, is_group }) => !is_group && theirs.has(id));
    return existing ?? this.create(caller, [otherId], '');
  }

  /** With a title it is a group, and the caller its admin. */
  create({ userId, companyId }: Caller, otherIds: readonly string[], title: string): Row {
    // Everybody is checked before the first write, so one unknown participant leaves no half-made
    // conversation behind.
    if (!otherIds.every((id) => this.isInCompany(id, companyId))) throw notFound('Participant');
    const is_group = title !== '';
    return this.database.together(() => {
      const columns = {
        company_id: companyId,
        title,
        is_group,
        created_by: userId,
      };
      const conversation = this.database.write('chat_conversations', columns);
      // The set lets each person join once, even if the list repeats an id or contains the caller.
      for (const id of new Set([userId, ...otherIds])) {
        this.join(conversation, id, is_group && id === userId ? 'admin' : 'member');
      }
      return conversation;
    });
  }

  /** Somebody who comes back gets their old row. */
  join({ id: conversation_id, company_id }: Row, user_id: string, role = 'member'): void {
    const [former] = this.database.find(
      PARTICIPANTS,
      (row) => row.conversation_id === conversation_id && row.user_id === user_id,
    );
    // Somebody who is still active keeps their role and unread count; joining again changes
    // nothing.
    if (former?.is_active) return;
    const joined = {
      role,
      is_active: true,
      unread_count: 0,
      joined_at: this.database.clock.instant(),
    };
    // The order of the spreads matters. The former row supplies its id, so that it is updated
    // rather than doubled, and the new values then replace its old ones: a former admin comes back
    // as a member with nothing unread, unless another role is given.
    this.database.write(PARTICIPANTS, {
      ...former,
      conversation_id,
      company_id,
      user_id,
      ...joined,
    });
  }
}
