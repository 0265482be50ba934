/**
 * The catalogue of what staff can be notified of, with the user's switches and the company's
 * preset.
 */
import type {
  CompanyNotificationDefaultsResponse,
  StaffNotificationType as Entry,
  StaffNotificationPrefsResponse as StaffPrefs,
} from '@shared/bridge/members/notifications';
import type { NotificationCategory } from '@/stores/settings-store';
import { CATEGORY_TO_SERVER_FIELD } from './server-prefs';

export type Switches = Readonly<Record<string, boolean>>;

/**
 * The key of the group for entries whose category the server's list doesn't name.
 */
export const UNKNOWN_CATEGORY_KEY = '__unknown';

/**
 * Turns the table around, to get from a server field to the local category: `task_assigned` gives
 * `tasks`. Keys outside the table, such as `focus_missing_entry`, give undefined.
 */
const LOCAL_CATEGORY_BY_PREF_KEY = new Map<string, NotificationCategory>(
  CATEGORY_TO_SERVER_FIELD.map(([category, prefKey]) => [prefKey, category]),
);

export const localCategoryFor = (prefKey: string) => LOCAL_CATEGORY_BY_PREF_KEY.get(prefKey);

export const isSwitchable = ({ status }: Entry): boolean => status === 'live';

/**
 * Undefined means that the preferences aren't loaded or the catalogue has no such key, which is
 * different from a switch that is off.
 */
export const currentValue = (prefs: StaffPrefs | undefined, prefKey: string) =>
  prefs?.catalog.find((entry) => entry.pref_key === prefKey)?.current;

/**
 * Sets the value in both places that hold it, `preferences` and the catalogue entry, because
 * `currentValue` reads the latter. The object passed in stays unchanged.
 */
export const applyPrefLocally = (prefs: StaffPrefs, prefKey: string, on: boolean): StaffPrefs => ({
  ...prefs,
  preferences: { ...prefs.preferences, [prefKey]: on },
  catalog: prefs.catalog.map((entry) =>
    entry.pref_key === prefKey ? { ...entry, current: on } : entry,
  ),
});

/**
 * Lays switches that still wait to be saved over the server's answer, so that the answer doesn't
 * move them back. With `task_assigned` pending as false and answered as true, the result is false.
 * Keys that the catalogue lacks are skipped.
 */
export const applyPendingPrefs = (prefs: StaffPrefs, pending: ReadonlyMap<string, boolean>) =>
  [...pending]
    .filter(([prefKey]) => currentValue(prefs, prefKey) !== undefined)
    .reduce((result, [prefKey, on]) => applyPrefLocally(result, prefKey, on), prefs);

/** Rows of a category that isn't listed come last, so that none is lost. */
export function groupCatalog(categories: StaffPrefs['categories'], catalog: readonly Entry[]) {
  const known = categories.map(({ key }) => key);
  const groupOf = ({ category }: Entry) =>
    known.includes(category) ? category : UNKNOWN_CATEGORY_KEY;
  // The extra key at the end collects the remaining entries, and groups without entries are
  // dropped. With no categories listed, the whole catalogue ends up in that one group.
  return [...known, UNKNOWN_CATEGORY_KEY]
    .map((key) => ({ key, entries: catalog.filter((entry) => groupOf(entry) === key) }))
    .filter(({ entries }) => entries.length > 0);
}

/**
 * The company's own value wins, even when it is false, then the system's default, then off. A
 * company value of false over a system default of true therefore gives false.
 */
export const initialCompanyValues = ({
  catalog,
  defaults,
  system_defaults,
}: CompanyNotificationDefaultsResponse): Switches =>
  Object.fromEntries(
    catalog.map(({ pref_key: key }) => [key, defaults[key] ?? system_defaults[key] ?? false]),
  );

/** The server refuses a key that has no system default. */
export const companyDeviations = (values: Switches, system: Switches): Switches =>
  Object.fromEntries(
    Object.entries(values).filter(([key, on]) => Object.hasOwn(system, key) && system[key] !== on),
  );

/**
 * Goes through the keys of both sides, so that a key missing from one counts as a difference: an
 * empty object and one that holds a false aren't the same.
 */
export const sameDeviations = (a: Switches, b: Switches): boolean =>
  Object.keys({ ...a, ...b }).every((key) => a[key] === b[key]);
