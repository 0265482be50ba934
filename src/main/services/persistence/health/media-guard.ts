import { type HealthState, perState } from './health-state';

/** Whether a media item, by its id or address, may still be shown. */
export type MediaGuard = (reference: string) => boolean;

let single: MediaGuard = () => true;
let batch: (() => MediaGuard) | null = null;
let generation = 0;
const purgeListeners = new Set<(allows: MediaGuard) => void>();
const cacheReferences = new Map<string, string>();

/** `createBatch` makes one guard that checks many items against the same state. */
export function setHealthMediaGuard(guard: MediaGuard, createBatch?: () => MediaGuard): void {
  single = guard;
  batch = createBatch ?? null;
}

export const createHealthMediaGuard = (): MediaGuard => batch?.() ?? single;

export const healthMediaAllowed = (reference: string): boolean => single(reference);

/** Called whenever media was withdrawn: caches delete what the guard refuses. */
export function onHealthMediaPurge(listener: (allows: MediaGuard) => void): void {
  purgeListeners.add(listener);
}

/** With a guard of its own it deletes copies of media that may be loaded again later. */
export function purgeHealthMediaCaches(allows = createHealthMediaGuard()): void {
  for (const listener of purgeListeners) listener(allows);
}

/** Remembers where a cached file came from, because its key is opaque. */
export function rememberHealthCacheReference(key: string, reference: string): void {
  cacheReferences.set(key, reference);
}

export function healthCacheKeyAllowed(key: string): boolean {
  const allows = createHealthMediaGuard();
  return allows(key) && allows(cacheReferences.get(key) ?? key);
}

/** Also those whose file was deleted since: a page may still show what it has loaded. */
export function withdrawnCacheKeys(allows: MediaGuard): string[] {
  const isWithdrawn = ([key, reference]: [string, string]) => !allows(key) || !allows(reference);
  return [...cacheReferences].filter(isWithdrawn).map(([key]) => key);
}

/** A load that waited compares it: media withdrawn meanwhile must not be kept. */
export const healthMediaGeneration = (): number => generation;

export function advanceHealthMediaGeneration(): void {
  generation += 1;
}

/** To be called after the new consents are saved, since the caches ask the guard, which reads them. */
export function mediaPolicyChanged(): void {
  advanceHealthMediaGeneration();
  purgeHealthMediaCaches();
}

const ID_LENGTH = 36;
const isMediaId = (reference: string) => /^[0-9a-f-]{36}$/i.test(reference);

/**
 * Refuses what is denied, and every address that holds a denied id anywhere: signed addresses
 * are new each time.
 */
export function guardAgainst(references: Iterable<string>): MediaGuard {
  const denied = new Set(references);
  const ids = new Set([...denied].filter(isMediaId));
  const holdsDeniedId = (reference: string) => {
    for (const [run] of reference.matchAll(/[0-9a-f-]{36,}/gi)) {
      for (let start = 0; start + ID_LENGTH <= run.length; start += 1) {
        if (ids.has(run.slice(start, start + ID_LENGTH))) return true;
      }
    }
    return false;
  };
  return (reference) => !denied.has(reference) && !(ids.size > 0 && holdsDeniedId(reference));
}

export const mediaGuardOf = perState(({ deniedMedia, sharingMedia }: HealthState) =>
  guardAgainst([...deniedMedia, ...Object.values(sharingMedia).flat()]),
);
