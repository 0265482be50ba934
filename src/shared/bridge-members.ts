import { aiMembers } from './bridge-members/ai';
import { analyticsMembers } from './bridge-members/analytics';
import { chatMembers } from './bridge-members/chat';
import { clientActivityMembers } from './bridge-members/client-activity';
import { clientMembers } from './bridge-members/clients';
import { companyMembers } from './bridge-members/company';
import { contractMembers } from './bridge-members/contracts';
import { libraryMembers } from './bridge-members/library';
import {
  type BridgeMember,
  type CallOf,
  isMember,
  type MemberTable,
} from './bridge-members/member';
import { programMembers } from './bridge-members/programs';
import { sessionMembers } from './bridge-members/session';
import { shellMembers } from './bridge-members/shell';
import { syncMembers } from './bridge-members/sync';
import { trainingMembers } from './bridge-members/training';

/**
 * Every member of `desktopApi`, the named road of the pages into the main process. The bridge
 * script builds its object from this table, the typed client of the pages calls members of it,
 * and handlers serve them with `serveMembers`: a new request or event is one line in its family.
 */
export const bridgeMembers = {
  ...sessionMembers,
  ...syncMembers,
  ...shellMembers,
  ...clientMembers,
  ...companyMembers,
  ...contractMembers,
  ...trainingMembers,
  ...programMembers,
  ...libraryMembers,
  ...analyticsMembers,
  ...clientActivityMembers,
  ...chatMembers,
  ai: aiMembers,
};

/** The object that pages see, as the table describes it. */
type ApiOf<Table> = {
  readonly [Name in keyof Table]: Table[Name] extends BridgeMember
    ? CallOf<Table[Name]>
    : ApiOf<Table[Name]>;
};

export type BridgeMembers = typeof bridgeMembers;
export type DesktopApi = ApiOf<BridgeMembers>;

const channelsOf = (table: MemberTable): readonly string[] =>
  Object.values(table).flatMap((entry) => {
    if (!isMember(entry)) return channelsOf(entry);
    return entry.kind === 'request' ? [entry.channel] : [];
  });

/** Every request channel that a page can reach by name. */
export const requestChannels = () => channelsOf(bridgeMembers);
