import type { ClientRosterQuery, ClientRosterResult } from '@shared/clients/roster';
import { hasStaffRole } from '@shared/people/staff-roles';
import { MirrorReader } from '../persistence/reader/mirror-reader';
import { inOneGo, type MemoStore, ReadMemo } from '../persistence/reader/read-memo';
import type { ReaderStore } from '../persistence/reader/reader-store';
import { sdkStorage } from '../persistence/sdk-storage';
import { type SessionIdentity, sessionIdentity } from '../sdk/session-identity';
import { loadRoster, ROSTER_TABLES, type Roster } from './load-roster';
import { rosterPage } from './roster-page';

const isAtLeast = (value: number, least: number) => Number.isSafeInteger(value) && value >= least;

/** Loads the roster once for each state of the mirror; searches and pages then run in memory. */
export class ClientRosterService {
  readonly #memo: ReadMemo<Roster>;

  constructor(
    private readonly store: ReaderStore & MemoStore,
    private readonly identity: () => SessionIdentity,
    private readonly clock: () => number,
  ) {
    this.#memo = new ReadMemo(store, ROSTER_TABLES);
  }

  /** Loading thousands of clients inside `getRoster` would hold up the main loop. */
  async preload(): Promise<void> {
    const { scope, load } = this.#source();
    await this.#memo.preload(scope, this.clock(), load);
  }

  getRoster(query: ClientRosterQuery = {}): ClientRosterResult {
    const { scope, load } = this.#source();
    const { offset = 0, limit = 1 } = query;
    if (!isAtLeast(offset, 0) || !isAtLeast(limit, 1)) throw new Error('Invalid roster page');
    const now = this.clock();
    const roster = this.#memo.read(scope, now, () => inOneGo(load()));
    return rosterPage(roster, query, now);
  }

  clearCache(): void {
    this.#memo.clearCache();
  }

  #source() {
    const { userId, companyId, roles } = this.identity();
    if (!userId || !companyId || !hasStaffRole(roles) || this.store.getMirrorOwner() !== userId) {
      this.clearCache();
      throw new Error('Company session is unavailable');
    }
    return {
      scope: JSON.stringify([userId, companyId, roles]),
      load: () => loadRoster(new MirrorReader(this.store), companyId, userId),
    };
  }
}

export const clientRosterService = new ClientRosterService(sdkStorage, sessionIdentity, Date.now);
