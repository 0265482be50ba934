import { groupBy } from '@shared/core/group-by';
import { ALL_HEALTH_SCOPES, type HealthScope, isAnsweredConsent } from '@shared/sdk/health-consent';
import type { MirrorRow } from '../store/rows';
import { type HealthState, perState } from './health-state';

/*
 * What the company's clients share with it. A sharing key names one client's scope:
 * "<user id>/<scope>".
 */

export const sharingKey = (subject: string, scope: HealthScope) => `${subject}/${scope}`;
export const subjectOfKey = (key: string) => key.slice(0, key.indexOf('/'));
export const scopeOfKey = (key: string) => key.slice(key.indexOf('/') + 1);

/** Whether some keys name a client's scope, by itself or with all the others. */
export const namesScope = (keys: ReadonlySet<string>, subject: string, scope: HealthScope) =>
  keys.has(sharingKey(subject, scope)) || keys.has(sharingKey(subject, ALL_HEALTH_SCOPES));

/** Client to sharing keys, in the order of the keys. */
export type KeysBySubject = ReadonlyMap<string, readonly string[]>;

export const bySubject = (keys: Iterable<string>): KeysBySubject => groupBy(keys, subjectOfKey);

export const deniedBySubject = perState((state) => bySubject(state.sharingDenied));
/** Client to the scopes that the company may not see. */
export const deniedScopes = perState(
  (state): ReadonlyMap<string, readonly HealthScope[]> =>
    new Map([...deniedBySubject(state)].map(([who, keys]) => [who, keys.map(scopeOfKey)])),
);
export const versionsBySubject = perState((state) => bySubject(Object.keys(state.sharingVersions)));

/** A consent row denies when it is revoked; a client without one denies nothing. */
function deniedKeys(company: string, consentRows: readonly MirrorRow[]): Set<string> {
  const revoked = new Set<string>();
  const live = new Set<string>();
  for (const row of consentRows) {
    // Asking for a withdrawn consent anew doesn't grant it.
    if (row.company_id !== company || row.deleted_at || !isAnsweredConsent(row)) continue;
    const key = sharingKey(String(row.user_id), String(row.category));
    (row.revoked_at ? revoked : live).add(key);
  }
  return new Set([...revoked].filter((key) => !live.has(key)));
}

/** What clients share with a company, or a part of it. */
interface SharingNews {
  readonly company: string;
  /** Deleted ones too: they tell that a client denies nothing any longer. */
  readonly consentRows: readonly MirrorRow[];
  /** Sharing keys. Omitted, the rows speak for all clients that they name, and for all categories. */
  readonly only?: readonly string[];
}

/** Every key that is denied or granted again gets a new version; the same state when none is. */
export function withSharing(state: HealthState, news: SharingNews): HealthState {
  const { company, consentRows } = news;
  const only = news.only && new Set(news.only);
  const concerns = (key: string) => !only || namesScope(only, subjectOfKey(key), scopeOfKey(key));
  const denied = deniedKeys(company, consentRows);
  const known = new Set(state.sharingDenied);
  // All consents of a lost client are purged, which grants nothing.
  const ofCompany = consentRows.filter((row) => row.company_id === company);
  const heard = new Set(ofCompany.map((row) => row.user_id));
  const granted = new Set(
    state.sharingDenied.filter(
      (key) => concerns(key) && !denied.has(key) && heard.has(subjectOfKey(key)),
    ),
  );
  const added = [...denied].filter((key) => concerns(key) && !known.has(key));
  const moved = [...granted, ...added];
  if (moved.length === 0) return state;
  const versions = moved.map((key) => [key, (state.sharingVersions[key] ?? 0) + 1] as const);
  return {
    ...state,
    sharingDenied: [...state.sharingDenied.filter((key) => !granted.has(key)), ...added],
    sharingVersions: { ...state.sharingVersions, ...Object.fromEntries(versions) },
    sharingMedia: withoutKeys(state.sharingMedia, granted),
  };
}

function withoutKeys<T>(map: Readonly<Record<string, T>>, gone: ReadonlySet<string>) {
  const left = Object.entries(map).filter(([key]) => !gone.has(key));
  return left.length === Object.keys(map).length ? map : Object.fromEntries(left);
}

/** Adds the media that were deleted with the rows of each sharing key. */
export function withSharingMedia(
  state: HealthState,
  lost: ReadonlyMap<string, readonly string[]>,
): HealthState {
  if (lost.size === 0) return state;
  const sharingMedia = { ...state.sharingMedia };
  for (const [key, references] of lost) {
    sharingMedia[key] = [...new Set([...(sharingMedia[key] ?? []), ...references])];
  }
  return { ...state, sharingMedia };
}

/** Granted keys whose history has not been pulled again, with the version that granted them. */
export function pendingSharingRecovery(state: HealthState): Readonly<Record<string, number>> {
  const denied = new Set(state.sharingDenied);
  return Object.fromEntries(
    Object.entries(state.sharingVersions).filter(
      ([key, version]) => !denied.has(key) && state.sharingRecoveredVersions[key] !== version,
    ),
  );
}

export function withRecoveredSharing(
  state: HealthState,
  versions: Readonly<Record<string, number>>,
): HealthState {
  const pending = pendingSharingRecovery(state);
  const recovered = Object.entries(versions).filter(([key, version]) => pending[key] === version);
  return {
    ...state,
    sharingRecoveredVersions: {
      ...state.sharingRecoveredVersions,
      ...Object.fromEntries(recovered),
    },
  };
}
