/**
 * The vocabulary of health consent. A scope names what one consent covers; the server counts
 * every change of a scope in its epoch, so two epochs tell whether a consent moved in between.
 */
import { ownEntry } from '../core/own-entry';

/** What a client can share with the company, category by category. */
export const HEALTH_CONSENT_CATEGORIES = [
  'body',
  'vitals',
  'activity',
  'nutrition',
  'sleep',
  'reproductive',
  'blood_markers',
  'wellness',
] as const;

export type SharingCategory = (typeof HEALTH_CONSENT_CATEGORIES)[number];

/** Where imported measurements come from, and the consent that covers each import. */
export const IMPORT_SCOPES = {
  apple_health: 'import_apple_health',
  health_connect: 'import_health_connect',
  device: 'import_device',
} as const;

export type ImportSource = keyof typeof IMPORT_SCOPES;

export function isImportSource(value: unknown): value is ImportSource {
  return typeof value === 'string' && Object.hasOwn(IMPORT_SCOPES, value);
}

interface StoredConsent {
  readonly granted_at?: string | null | undefined;
  readonly revoked_at?: string | null | undefined;
}

/** Whoever was asked for a consent and hasn't answered has a row for it, too. */
export const isAnsweredConsent = ({ granted_at, revoked_at }: StoredConsent): boolean =>
  granted_at !== null || Boolean(revoked_at);

export const isLiveConsent = ({ granted_at, revoked_at }: StoredConsent): boolean =>
  Boolean(granted_at) && !revoked_at;

/** A scope is the server's text: one of the categories above, an import, a kind of media … */
export type HealthScope = string;

/** Every scope at once; only ever an argument, never a consent of its own. */
export const ALL_HEALTH_SCOPES = '*';

/** Covers an analysis on the server; no stored row falls under it. */
export const MEAL_PHOTO_ANALYSIS = 'analysis_meal_photo';

/** Stands in the change log for a logged value that may not be read at present. */
export const WITHHELD_VALUE = '[not shared]';

export const isMediaScope = (scope: HealthScope) => scope.startsWith('media_');

/** Scope to the number of its changes. A scope without an entry is at 0. */
export type ConsentEpochs = Readonly<Record<HealthScope, number>>;

export const epochOf = (epochs: ConsentEpochs, scope: HealthScope): number =>
  ownEntry(epochs, scope) ?? 0;
