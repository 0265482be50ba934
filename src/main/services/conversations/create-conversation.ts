/** The chat interface creates conversations; while it fails, the table push is the fallback. */
import type { ChatConversation } from '@shared/chat/records';
import { messageOr } from '@shared/core/failure-text';
import { groupBy } from '@shared/core/group-by';
import type { ServerRow } from '@shared/sdk/change-set';
import { logger } from '../../logger';
import { activeMembersOf, userIdsOf } from '../chat/memberships';
import { chatErrorStatus } from '../chat/rest/chat-rest-error';
import { getChatRestService, type NewConversation } from '../chat/rest/chat-rest-service';
import { checked, conversationSchema, type ServerConversation } from '../chat/rest/responses';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { mainSdkService } from '../sdk/main-sdk-service';
import { sendOnce } from '../sdk/send-once';
import { fromNowOn } from '../server-clock';
import type { Account } from './account';
import { admitChatWrite, refreshConversation } from './conversation-actions';
import { directConversationsWith } from './conversation-list';
import { pushRows } from './push-rows';

const CONVERSATIONS = 'chat_conversations';
const PARTICIPANTS = 'chat_conversation_participants';

/**
 * An account that is bound to a company must have a role in it; otherwise the first role found
 * decides. Without one this throws before anything is sent.
 */
function companyOf({ userId, companyId }: Account): string {
  const where = { user_id: userId, ...(companyId && { company_id: companyId }) };
  const company = mirrorReader.first('user_company_roles', { where })?.company_id;
  if (!company) throw new Error('No company context');
  return company;
}

async function createOnServer(
  account: Account,
  wanted: NewConversation,
): Promise<ChatConversation> {
  const conversation = await getChatRestService().createConversation(wanted);
  // A failure to mirror the rows is only logged in there. If it were thrown, the callers would
  // take it for a failed creation.
  await admitChatWrite(account, conversation);
  return conversation;
}

/**
 * Only after a refusal: a request without a response may have got through, and the fallback would
 * create the conversation twice. If it fails too, the first failure says more about why.
 */
async function fallBack(
  account: Account,
  cause: unknown,
  fallback: () => Promise<ChatConversation>,
): Promise<ChatConversation> {
  if (chatErrorStatus(cause) === undefined) throw cause;
  logger.error('[ChatDataIPC] REST createConversation failed, falling back to SDK sync:', cause);
  // The refusal may arrive after a change of account, and the fallback must not write in the name
  // of another.
  account.assertSame();
  return fallback().catch((error) => {
    throw new Error(messageOr(cause, messageOr(error, '')), { cause: error });
  });
}

/** Every page: a conversation that is overlooked would be created twice. */
async function liveServerRows(account: Account, table: string): Promise<ServerRow[]> {
  const rows: ServerRow[] = [];
  let cursor: string | undefined;
  do {
    const page = await mainSdkService.getTableClient(table).sync({ cursor });
    // Checked after each page, so that the rows of two accounts never end up in one list.
    account.assertSame();
    rows.push(...page.data);
    // A cursor equal to the one just sent ends the loop too, or a server that repeats it would be
    // asked forever.
    cursor = (page.has_more && page.next_cursor !== cursor && page.next_cursor) || undefined;
  } while (cursor);
  return rows.filter(({ deleted_at }) => !deleted_at);
}

/**
 * Looks on the server for a direct conversation of exactly these two. The participants are read
 * first, and the conversations only if some pair matches, which often spares the second download.
 * Undefined tells the caller to create one.
 */
async function findDirect(
  account: Account,
  otherId: string,
): Promise<ChatConversation | undefined> {
  const active = (await liveServerRows(account, PARTICIPANTS)).filter((row) => row.is_active);
  // Both must be there and nobody else: with a third active member the length is 3, and the
  // conversation does not count. The default covers conversations that have no active member.
  const isPair = (members: readonly ServerRow[] = []) =>
    members.length === 2 &&
    [account.userId, otherId].every((id) => members.some(({ user_id }) => user_id === id));
  const members = groupBy(active, (row) => row.conversation_id);
  if (![...members.values()].some(isPair)) return undefined;
  // A group can also be down to these two members, so the pair alone is not enough.
  const direct = (await liveServerRows(account, CONVERSATIONS)).find(
    ({ id, is_group }) => is_group === false && isPair(members.get(id)),
  );
  return direct && checked(conversationSchema, direct);
}

/** The first member becomes the admin. The mirror follows with the next pull. */
async function pushConversation(
  account: Account,
  columns: ServerRow,
  memberIds: readonly string[],
): Promise<ChatConversation> {
  // The conversation goes first, because the participants' rows need the id that comes back.
  const [row] =
    (await pushRows(CONVERSATIONS, { inserts: [{ ...columns, created_by: account.userId }] })) ??
    [];
  const conversation = checked(conversationSchema, row, 'Failed to create conversation');
  account.assertSame();
  // Roles go by place, so the creator must lead the list, as both callers see to: of u, a and b, u
  // becomes the admin and the others members.
  const inserts = memberIds.map((user_id, place) => ({
    conversation_id: conversation.id,
    user_id,
    role: place === 0 ? 'admin' : 'member',
    is_active: true,
  }));
  if (!(await pushRows(PARTICIPANTS, { inserts })))
    throw new Error('Failed to add the participants');
  return conversation;
}

/** One that the mirror has opens at once, and without a connection. */
export async function createOrGetDirectConversation(
  account: Account,
  otherId: string,
  requireServer = false,
): Promise<ChatConversation> {
  const companyId = companyOf(account);
  // One that somebody else reads, too, is not the one with this person.
  const known = directConversationsWith(account.userId, otherId).find(
    ({ id, company_id }) =>
      company_id === companyId &&
      userIdsOf(activeMembersOf([id])).every((each) => [account.userId, otherId].includes(each)),
  );
  // With requireServer, a conversation known here is not enough: the server is asked, and its
  // failure reaches the caller without a fallback.
  if (known && !requireServer) return known;
  return createOnServer(account, { companyId, participantIds: [otherId] }).catch((error) => {
    if (requireServer) throw error;
    // The fallback searches the server's tables before it pushes, since the mirror may lack a
    // conversation that exists there.
    const columns = { company_id: companyId, is_group: false };
    return fallBack(
      account,
      error,
      async () =>
        (await findDirect(account, otherId)) ??
        pushConversation(account, columns, [account.userId, otherId]),
    );
  });
}

export async function createGroupConversation(
  account: Account,
  title: string,
  otherIds: readonly string[],
): Promise<ChatConversation> {
  const companyId = companyOf(account);
  // The set drops repeated ids, also the user's own among the others, and keeps the user first: u
  // with a, u, a gives u, a.
  const participantIds = [...new Set([account.userId, ...otherIds])];
  const columns = { company_id: companyId, title, is_group: true };
  // Taken before the request, so that an older group with the same title is not mistaken for the
  // one created here.
  const isNew = fromNowOn();
  const isThisOne = (group: ServerConversation) =>
    group.is_group === true && group.title === title && isNew(group.created_at);
  const create = () => createOnServer(account, { companyId, participantIds, title, isGroup: true });
  // Finds the group that an earlier attempt created. Its rows are then fetched, because the list
  // by itself puts nothing into the mirror.
  const find = async () => {
    const found = (await getChatRestService().listConversations()).find(isThisOne);
    if (found) await refreshConversation(account, found.id);
    return found;
  };
  // The key holds title and members, so a group that differs in either is a separate request. What
  // still fails gets to the table push only if the server gave a status.
  return sendOnce(['group', title, participantIds], create, find).catch((error) =>
    fallBack(account, error, () => pushConversation(account, columns, participantIds)),
  );
}
