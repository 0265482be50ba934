/*
 * Checks the lookup tables for activities and muscles against the functions that read them. The
 * activity tests go from a stored spelling to its type, then to the metrics of that type and to
 * the groups a search finds. The muscle test compares the map's regions with the taxonomy, so a
 * change to either side alone shows up here.
 */
import { describe, expect, it } from 'vitest';
import {
  activityFamilyGroups,
  activityMetricKeys,
  canonicalActivityType,
} from './activity-catalogue';
import { activityEntrySnapshot, activityIntervalPlannedMetrics } from './activity-entry';
import { ACTIVITY_TYPES } from './activity-types';
import { MUSCLE_MAP_REGIONS, MUSCLE_MAP_VOCABULARY } from './muscle-regions';
import { muscleGroupOfMuscleId } from './muscle-taxonomy';

describe('activities', () => {
  // Case and outer spaces are ignored. An unknown type comes back as it was stored, while blank
  // text or a number gives null.
  it.each([
    ['  running ', 'running'],
    ['RUNNING_TREADMILL', 'running_treadmill'],
    ['EQUESTRIAN_SPORTS', 'equestrian'],
    ['SEA_KAYAKING', 'SEA_KAYAKING'],
    [' ', null],
    [7, null],
  ])('%j is the type %j', (stored, key) => expect(canonicalActivityType(stored)).toBe(key));

  it('gives no spelling to two types', () => {
    const spellings = ACTIVITY_TYPES.flatMap((type) => type.healthEnums);
    expect(new Set(spellings).size).toBe(spellings.length);
  });

  it('keeps a type of a newer app, and offers it no distance', () => {
    expect(activityEntrySnapshot('sea_kayaking').name).toBe('Sea Kayaking');
    expect(activityMetricKeys('sea_kayaking')).toEqual(['duration', 'hr_zone', 'rest']);
    expect(Object.keys(activityIntervalPlannedMetrics('running'))).toEqual([
      'duration',
      'distance',
      'pace',
      'hr_zone',
    ]);
  });

  // Each inner list is one family, and the order of families and of types within them counts.
  it.each([
    [
      'lauf',
      [
        ['running_treadmill', 'running', 'running_trail'],
        ['ice_skating', 'cross_country_skiing'],
      ],
    ],
    ['Rowing', [['rowing_machine', 'rowing']]],
    ['swimming_open_water', [['swimming_open_water']]],
    ['zzzzz', []],
  ])('finds %j by family, in German order', (search, keys) => {
    const groups = activityFamilyGroups('de', search);
    expect(groups.map(({ types }) => types.map(({ key }) => key))).toEqual(keys);
  });
});

it('paints every muscle in one region of its own group', () => {
  expect(new Set(MUSCLE_MAP_VOCABULARY).size).toBe(MUSCLE_MAP_VOCABULARY.length);
  // An id that the taxonomy doesn't know gives undefined and so is a stray too.
  const strays = MUSCLE_MAP_REGIONS.flatMap(({ group, muscles }) =>
    muscles.filter((id) => muscleGroupOfMuscleId(id)?.key !== group),
  );
  expect(strays).toEqual([]);
});
