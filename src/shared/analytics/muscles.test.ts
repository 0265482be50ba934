/*
 * Checks the muscle figures step by step: ids to regions of the map, raw engagements in several
 * spellings to one shape, then weighted loads and the weekly balance. The cases share no state.
 */
import { expect, it } from 'vitest';
import { foldMuscleBalance, readMuscleVolumeRow } from './muscle-balance';
import { parseMuscleEngagements } from './muscle-engagements';
import { computeMuscleLoad, EMPTY_MUSCLE_LOAD, muscleMapRegionsOfMuscleId } from './muscle-load';

// A finer id counts as the muscle above it, while a bare group or an unknown id paints nothing.
it.each([
  ['legs.soleus', 1],
  ['legs.soleus.deep_part', 1],
  ['shoulders.deltoid', 3],
  ['legs', 0],
  ['tail.tip', 0],
])('%s paints %i regions', (id, count) =>
  expect(muscleMapRegionsOfMuscleId(id)).toHaveLength(count),
);

// Percentages are held between 0 and 100, so 150 gives 100 and -5 gives 0. With both fields set,
// engagement_percentage beats intensity; with neither, the role decides, here 75.
it.each([
  [
    [{ muscle_id: 'chest.pectoralis_major', muscle_name: 'Pecs', engagement_percentage: 150 }],
    'Chest',
    100,
  ],
  ['{"muscle_engagements":[{"muscleName":"calves","intensity":-5}]}', 'Calves', 0],
  [{ engagements: [null, {}, { muscleId: 'back.rhomboids', role: 'PRIMARY' }] }, 'Back', 75],
  [[{ muscleId: 'legs.soleus', intensity: 20, engagement_percentage: 90 }], 'Legs', 90],
])('reads the engagements %j', (raw, group, percent) =>
  expect(parseMuscleEngagements(raw)).toEqual([{ group, percent }]),
);

it('spreads the weight over muscles and regions', () => {
  const soleus = { muscle_id: 'legs.soleus', intensity: 50 };
  const load = computeMuscleLoad([
    {
      weight: 100,
      engagements: [
        { ...soleus, role: 'stabilizer' },
        { muscle_id: 'tail.tip', intensity: 50 },
      ],
    },
    {
      weight: 100,
      engagements: [
        { ...soleus, role: 'primary' },
        { muscle_id: 'arms.brachialis', intensity: 50 },
      ],
    },
  ]);
  // Each engagement adds 50 % of 100, so the soleus has 100 of 200 in all. It keeps the stronger
  // of its two roles.
  expect(load.muscles).toEqual([
    { muscleId: 'legs.soleus', load: 100, share: 0.5, role: 'primary' },
    { muscleId: 'arms.brachialis', load: 50, share: 0.25, role: 'secondary' },
    { muscleId: 'tail.tip', load: 50, share: 0.25, role: 'secondary' },
  ]);
  // Intensity is relative to the heaviest region: 50 / 100 for the brachialis. An unmapped muscle
  // still has its share above.
  expect(load).toMatchObject({
    regionIntensity: { soleus: 1, brachialis: 0.5 },
    unmapped: ['tail.tip'],
  });
  expect(computeMuscleLoad([{ weight: 1, engagements: [{ role: 'primary' }] }])).toEqual(
    EMPTY_MUSCLE_LOAD,
  );
});

it('orders the balance by sets, and keeps an unknown count apart from zero', () => {
  const rows = [
    { week_start: '2026-10-12', muscle_group: 'chest', volume_kg: '5000', set_count: 0 },
    { week_start: '2026-10-12', muscle_group: 'back', volume_kg: 1000, set_count: 12 },
    { week_start: '2026-10-05', muscle_group: 'back', volume_kg: 1000 },
    { week_start: '2026-10-05', volume_kg: 13_000 },
    { muscle_group: 'legs', volume_kg: 1 },
  ];
  // The volumes add up to 20,000 kg, of which the back's 2,000 are 10 %; its 12 sets over two
  // weeks give 6. The row without a week is dropped, or legs would be a fourth bucket.
  expect(foldMuscleBalance(rows.flatMap((row) => readMuscleVolumeRow(row) ?? []))).toMatchObject({
    buckets: [
      { muscleGroup: 'back', setsPerWeek: 6, sharePct: 10 },
      { muscleGroup: 'chest', setsPerWeek: 0 },
      { muscleGroup: 'unknown', setsPerWeek: null, volumeKg: 13_000 },
    ],
    weeklyTrend: [
      { weekStart: '2026-10-05', setCount: null },
      { volumeKg: 6000, setCount: 12 },
    ],
  });
});
