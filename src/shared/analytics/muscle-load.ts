/** Training weight, spread over the muscles that were worked and painted onto the body map. */
import { groupBy } from '../core/group-by';
import { isRecord } from '../core/guards';
import { finiteOrNull, sum } from '../core/numbers';
import {
  muscleEngagementId,
  muscleEngagementPercent,
  muscleEngagementRole,
} from '../exercises/muscle-entries';
import { MUSCLE_MAP_REGIONS } from '../training/muscle-regions';
import { MUSCLE_ROLES, type MuscleRole } from '../training/muscle-roles';

export interface MuscleLoadItem {
  readonly weight: number;
  /** Entries as they are stored. */
  readonly engagements: readonly unknown[];
}

/**
 * `total` and `share` cover all muscles, including those in `unmapped`, which add nothing to the
 * regions.
 */
export interface MuscleLoad {
  /** Most loaded first. */
  readonly muscles: readonly {
    readonly muscleId: string;
    readonly load: number;
    /**
     * From 0 to 1 as a part of `total`, unlike `regionIntensity`, which is relative to the peak.
     */
    readonly share: number;
    /** The strongest role that the muscle had. */
    readonly role: MuscleRole;
  }[];
  readonly total: number;
  /**
   * The sum can exceed `total`, since a muscle drawn head by head adds its full load to each of
   * its regions.
   */
  readonly regionLoad: Readonly<Record<string, number>>;
  /** 0 to 1, relative to the most loaded region. */
  readonly regionIntensity: Readonly<Record<string, number>>;
  /** The muscles that the map doesn't show. */
  readonly unmapped: readonly string[];
}

/**
 * One shared object that is returned for each empty result, so callers must not change it.
 */
export const EMPTY_MUSCLE_LOAD: MuscleLoad = {
  muscles: [],
  total: 0,
  regionLoad: {},
  regionIntensity: {},
  unmapped: [],
};

/**
 * `a.b.c` gives `a.b`, and `a` gives empty text, which ends the climb in
 * `muscleMapRegionsOfMuscleId`. Without `Math.max`, the -1 for a missing dot would cut off the
 * last letter instead.
 */
const parentOf = (id: string): string => id.slice(0, Math.max(0, id.lastIndexOf('.')));

const PAINTED = MUSCLE_MAP_REGIONS.flatMap(({ key, muscles }) =>
  muscles.map((id) => [id, key] as const),
);
/**
 * Holds one region for each id; if two regions list the same muscle, the later one wins.
 */
const REGION_OF_MUSCLE: ReadonlyMap<string, string> = new Map(PAINTED);

/** The whole muscles that the map draws only head by head, and the regions of their heads. */
const AGGREGATE_REGIONS: ReadonlyMap<string, readonly string[]> = new Map(
  [...groupBy(PAINTED, ([id]) => parentOf(id))]
    .filter(([muscle]) => muscle.includes('.'))
    .map(([muscle, heads]) => [muscle, [...new Set(heads.map(([, region]) => region))]]),
);

/**
 * Tries the id itself first, then the regions of its heads, then its ancestors from the nearest
 * up. An empty list means that the map has no place for the muscle.
 */
export function muscleMapRegionsOfMuscleId(muscleId: string): readonly string[] {
  const ofHeads = REGION_OF_MUSCLE.has(muscleId) ? undefined : AGGREGATE_REGIONS.get(muscleId);
  if (ofHeads) return ofHeads;
  // A finer id than the map knows is painted where its nearest listed ancestor is.
  for (let id = muscleId; id !== ''; id = parentOf(id)) {
    const region = REGION_OF_MUSCLE.get(id);
    if (region) return [region];
  }
  return [];
}

/**
 * Collects load and roles by muscle, then derives the shares, and from the sorted muscles the
 * loads of the regions.
 */
export function computeMuscleLoad(items: readonly MuscleLoadItem[]): MuscleLoad {
  const byMuscle = new Map<string, { load: number; readonly roles: Set<MuscleRole | null> }>();
  for (const { weight, engagements } of items) {
    for (const entry of engagements.filter(isRecord)) {
      const id = muscleEngagementId(entry);
      // Without an id there is no muscle to credit, so the entry's part of the weight is missing
      // from `total` too.
      if (!id) continue;
      const muscle = byMuscle.get(id) ?? { load: 0, roles: new Set() };
      byMuscle.set(id, muscle);
      // A weight of 80 at 60 percent adds 48. A weight that is not finite counts as 0, but its
      // muscle is still listed.
      muscle.load += ((finiteOrNull(weight) ?? 0) * muscleEngagementPercent(entry)) / 100;
      // An entry without a role adds null, which matches nothing in `MUSCLE_ROLES`; if no other
      // entry names a role, the muscle ends up as `secondary`.
      muscle.roles.add(muscleEngagementRole(entry));
    }
  }
  if (byMuscle.size === 0) return EMPTY_MUSCLE_LOAD;

  const total = sum([...byMuscle.values()].map(({ load }) => load));
  const muscles = [...byMuscle]
    .map(([muscleId, { load, roles }]) => ({
      muscleId,
      load,
      share: total === 0 ? 0 : load / total,
      role: MUSCLE_ROLES.find((role) => roles.has(role)) ?? 'secondary',
    }))
    .sort((a, b) => b.load - a.load || (a.muscleId < b.muscleId ? -1 : 1));

  const regionLoad: Record<string, number> = {};
  for (const { muscleId, load } of muscles) {
    for (const key of muscleMapRegionsOfMuscleId(muscleId))
      regionLoad[key] = (regionLoad[key] ?? 0) + load;
  }
  // The leading 0 covers the case that no muscle is on the map, where `Math.max` alone would give
  // -Infinity. With region loads of 48 and 24 the peak is 48, and the intensities are 1 and 0.5.
  const peak = Math.max(0, ...Object.values(regionLoad));
  return {
    muscles,
    total,
    regionLoad,
    regionIntensity: Object.fromEntries(
      Object.entries(regionLoad).map(([key, load]) => [key, peak > 0 ? load / peak : 0]),
    ),
    unmapped: [...byMuscle.keys()].filter((id) => !muscleMapRegionsOfMuscleId(id).length).sort(),
  };
}
