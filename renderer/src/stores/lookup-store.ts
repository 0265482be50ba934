import { displayNameOf } from '@shared/people/display-name';
import { type Person, personOf } from '@shared/people/person';
import type { ServerRow, SyncChangeSet } from '@shared/sdk/change-set';
import type { TableRow } from '@shared/sdk/table-row';
import { create } from 'zustand';
import { dlog } from '@/lib/data-logger';
import { ipc } from '@/lib/ipc';
import { replaceEqualDeep } from '@/lib/query/view-query';
import { onAccountReset } from './account-reset';
import { currentActorScope, useAuthStore } from './auth-store';
import { useSettingsStore } from './settings-store';

export type Company = TableRow<'companies'>;
export type UserCompanyRole = TableRow<'user_company_roles'>;

export interface LookupState {
  readonly profiles: ReadonlyMap<string, Person>;
  readonly company: Company | undefined;
  readonly roles: readonly UserCompanyRole[];
  readonly isHydrating: boolean;
  readonly hydrationError: string | undefined;

  /** Reloads all three tables; never fails. */
  hydrate(companyId: string): Promise<void>;
  updateProfile(profile: Person): void;
  updateProfiles(profiles: readonly Person[]): void;
  removeProfile(id: string): void;
  setCompany(company: Company): void;
  setRoles(roles: readonly UserCompanyRole[]): void;

  getProfile(id: string): Person | undefined;
  /** First and last name, else the e-mail address; the screen supplies the fallback for neither. */
  getDisplayName(userId: string): string | undefined;
  getUserRole(userId: string): string | undefined;
}

/** The former map if nobody has changed, so that no screen renders again. */
function peopleById(people: readonly Person[], former: LookupState['profiles']) {
  const isUnchanged = ({ id, updated_at }: Person) =>
    Boolean(updated_at) && former.get(id)?.updated_at === updated_at;
  if (people.length === former.size && people.every(isUnchanged)) return former;
  return new Map(people.map((person) => [person.id, person]));
}

/**
 * The few rows that nearly every screen needs at once: names, avatars, roles. They are the only
 * server data that a store holds; everything else is read through the query cache.
 */
export const useLookupStore = create<LookupState>((set, get) => ({
  profiles: new Map(),
  company: undefined,
  roles: [],
  isHydrating: false,
  hydrationError: undefined,

  async hydrate(companyId) {
    // Later ones follow announced changes, many times over during a synchronisation.
    const isFirst = get().company === undefined;
    if (isFirst) dlog.store('lookup', 'hydrate:start', { companyId });
    set({ isHydrating: true, hydrationError: undefined });
    const scope = currentActorScope();
    try {
      const [directory, companyRow] = await Promise.all([
        ipc.clients.getDirectory(),
        ipc.entity('companies').get(companyId),
      ]);
      // Another account starts with empty tables.
      if (scope !== currentActorScope()) return;
      const { people = [], own, roles = [] } = (directory.success && directory.data) || {};
      const company = (companyRow.success && companyRow.data) || undefined;
      // Counts only: the log files are not encrypted, and these rows are people.
      if (isFirst)
        dlog.store('lookup', 'hydrate:done', {
          directory: { success: directory.success, people: people.length, roles: roles.length },
          company: { success: companyRow.success, found: company !== undefined },
        });
      const former = get();
      set({
        profiles: peopleById(
          people.map((values) => (own?.id === values[0] ? own : personOf(values))),
          former.profiles,
        ),
        company: replaceEqualDeep(former.company, company),
        roles: replaceEqualDeep(former.roles, roles),
        isHydrating: false,
      });
    } catch (error) {
      dlog.storeError('lookup', 'hydrate:failed', error);
      set({ isHydrating: false, hydrationError: String(error) });
    }
  },

  updateProfile: (profile) => get().updateProfiles([profile]),
  updateProfiles: (rows) =>
    set((state) => {
      if (rows.length === 0) return state;
      return {
        profiles: new Map([...state.profiles, ...rows.map((row) => [row.id, row] as const)]),
      };
    }),
  removeProfile: (id) =>
    set((state) => {
      if (!state.profiles.has(id)) return state;
      const profiles = new Map(state.profiles);
      profiles.delete(id);
      return { profiles };
    }),
  setCompany: (company) => set({ company }),
  setRoles: (roles) => set({ roles }),

  getProfile: (id) => get().profiles.get(id),
  getDisplayName: (userId) => displayNameOf(get().profiles.get(userId)),
  getUserRole: (userId) => get().roles.find((row) => row.user_id === userId)?.role ?? undefined,
}));

onAccountReset(() => useLookupStore.setState(useLookupStore.getInitialState()));

// The server searches foods by the profile, which may have been changed on another device.
useLookupStore.subscribe(({ profiles }, before) => {
  const userId = useAuthStore.getState().userId ?? '';
  const showUnverifiedFoods = profiles.get(userId)?.show_unverified_foods;
  if (typeof showUnverifiedFoods !== 'boolean') return;
  if (showUnverifiedFoods !== before.profiles.get(userId)?.show_unverified_foods)
    useSettingsStore.getState().updateSettings({ showUnverifiedFoods });
});

const isLiveRow = (row: ServerRow): row is ServerRow & Person =>
  typeof row.id === 'string' && !row.deleted_at;

const TABLES: readonly string[] = ['profiles', 'user_company_roles', 'companies'];

/** Keeps names, roles and the company current in every window. */
export function followLookupChanges(table: string, changes: SyncChangeSet): void {
  const { isAuthenticated, companyId } = useAuthStore.getState();
  const { company, isHydrating } = useLookupStore.getState();
  if (!isAuthenticated || !TABLES.includes(table)) return;
  const { inserts, updates, deletes } = changes;
  const hasRows = inserts.length + updates.length + deletes.length > 0;
  // Profiles change all the time, too often to read everything again. A read under way may miss them.
  if (table !== 'profiles' || !hasRows || isHydrating) hydrateSoon();
  else if (company?.id === companyId) mergeProfileChanges(changes);
}

const MERGED_MS = 100;
let isHydrationDue = false;

/** Once for a burst of changes. */
function hydrateSoon(): void {
  if (isHydrationDue) return;
  isHydrationDue = true;
  setTimeout(() => {
    isHydrationDue = false;
    const { initialized, companyId } = useAuthStore.getState();
    const { company, hydrate, isHydrating } = useLookupStore.getState();
    if (isHydrating) hydrateSoon();
    // The first synchronisation may have missed the company, and brings it later.
    else if (companyId && (company || initialized)) void hydrate(companyId);
  }, MERGED_MS);
}

/** Lays announced profiles over the stored ones, which may already be newer. */
function mergeProfileChanges({ inserts, updates, deletes }: SyncChangeSet): void {
  const { profiles, updateProfiles, removeProfile } = useLookupStore.getState();
  // A missing stamp compares as neither newer nor older.
  const isOutdated = ({ id, updated_at }: Person): boolean =>
    Date.parse(profiles.get(id)?.updated_at ?? '') > Date.parse(updated_at ?? '');
  updateProfiles([...inserts, ...updates].filter(isLiveRow).filter((row) => !isOutdated(row)));
  for (const id of deletes) removeProfile(id);
}
