import type { StudioSource } from '../studio-source';

/** Three weeks of squats from 70 % of a reference, 2.5 kg more each week. */
export const sampleSource = (id: string, name = 'Squat cycle'): StudioSource => ({
  id,
  name,
  schema_version: 1,
  references: [{ key: 'max', label: '1RM', unit: 'kg', example_value: 100 }],
  blocks: [
    {
      id: 'block',
      name: 'Base',
      repeat: 3,
      weeks: [
        {
          name: 'Week',
          sessions: [
            {
              id: 'session',
              name: 'Legs',
              day: 1,
              entries: [
                {
                  id: 'squat',
                  track_id: 'squat',
                  label: 'Squat',
                  sets: 2,
                  targets: {
                    reps: { mode: 'fixed', value: 5 },
                    weight_kg: {
                      mode: 'reference',
                      value: 0.7,
                      reference_key: 'max',
                      weekly_increment: 2.5,
                      round_to: 2.5,
                    },
                  },
                },
              ],
            },
          ],
        },
      ],
    },
  ],
  rules: [
    { id: 'rule', reference_key: 'max', test_entry_id: 'squat', target_reps: 5, increment: 5 },
  ],
  exceptions: [],
});
