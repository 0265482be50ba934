/*
 * Builds the two studio sources of the demo library, a strength cycle and a running plan. Small
 * helpers make the targets and entries, and each source ties them together by keys: targets and
 * rules name a reference, while rules and exceptions name an entry. A key changed in one place has
 * to change in the others too.
 */
import { PROGRAM_EXERCISE_IDS } from '@shared/programs/catalog/program-exercises';
import type { StudioEntry, StudioSource, StudioTarget } from '@shared/programs/studio-source';

const [SQUAT, BENCH, PACE] = ['ref_5a1c0e7b2d43', 'ref_b38f61c9a07e', 'ref_09d4e2f6c815'];

const fixed = (value: number, weekly_increment?: number): StudioTarget => ({
  mode: 'fixed',
  value,
  weekly_increment,
});

/**
 * `value` is a factor on the reference, not an amount: 0.7 of a 100 kg reference is 70 kg.
 */
const share = (
  reference_key: string,
  value: number,
  more?: Partial<StudioTarget>,
): StudioTarget => ({ mode: 'reference', reference_key, value, ...more });

/**
 * The exercise key also serves as entry id and track id, so `squat` in the rule and the exception
 * below refers to what this returns. The seeded training performs the same four sets.
 */
const lift = (
  key: keyof typeof PROGRAM_EXERCISE_IDS,
  label: string,
  reps: number,
  weight_kg: StudioTarget,
): StudioEntry => ({
  id: key,
  track_id: key,
  exercise_id: PROGRAM_EXERCISE_IDS[key],
  label,
  sets: 4,
  targets: { reps: fixed(reps), weight_kg, rest_seconds: fixed(150) },
});

/**
 * The weekly step equals the rounding step, so rounding does not swallow the increase.
 */
const RISING = { weekly_increment: 2.5, round_to: 2.5 };

/**
 * One week with two sessions is repeated six times. The squat is planned with 5 reps but the rule
 * asks for 6, so a client has to beat the plan before a rise of 5 kg is proposed. Rowing has no
 * reference of its own and uses 0.6 of the bench press. The exception for the squat lowers it to
 * two sets at 0.6, 60 kg with the example value.
 */
export const strengthSource = (id: string): StudioSource => ({
  id,
  name: 'Kraftzyklus in sechs Wochen',
  schema_version: 1,
  references: [
    { key: SQUAT, label: '1RM Kniebeuge', unit: 'kg', example_value: 100 },
    { key: BENCH, label: '1RM Bankdrücken', unit: 'kg', example_value: 80 },
  ],
  blocks: [
    {
      id: 'build',
      name: 'Aufbau',
      repeat: 6,
      weeks: [
        {
          name: '',
          sessions: [
            {
              id: 'lower',
              name: 'Unterkörper',
              day: 0,
              entries: [
                lift('squat', 'Kniebeuge', 5, share(SQUAT, 0.7, RISING)),
                lift('lunge', 'Ausfallschritt', 10, fixed(20)),
              ],
            },
            {
              id: 'upper',
              name: 'Oberkörper',
              day: 3,
              entries: [
                lift('bench', 'Bankdrücken', 5, share(BENCH, 0.7, RISING)),
                lift('row', 'Rudern', 8, share(BENCH, 0.6, RISING)),
              ],
            },
          ],
        },
      ],
    },
  ],
  rules: [
    {
      id: 'squat-test',
      reference_key: SQUAT,
      test_entry_id: 'squat',
      target_reps: 6,
      increment: 5,
    },
  ],
  exceptions: [
    {
      week: 4,
      session_id: 'lower',
      entry_id: 'squat',
      sets: 2,
      targets: { weight_kg: share(SQUAT, 0.6, { round_to: 2.5 }) },
    },
  ],
});

/**
 * The pace is in seconds per kilometre, so a factor above 1 is slower: 1.2 × 300 gives 360, six
 * minutes instead of five. With no rules, this program never yields a decision.
 */
export const runningSource = (id: string): StudioSource => ({
  id,
  name: 'Zehn Kilometer schneller',
  schema_version: 1,
  references: [{ key: PACE, label: 'Wettkampftempo', unit: 's/km', example_value: 300 }],
  blocks: [
    {
      id: 'base',
      name: 'Grundlage',
      repeat: 10,
      weeks: [
        {
          name: '',
          sessions: [
            {
              id: 'long',
              name: 'Langer Lauf',
              day: 5,
              entries: [
                {
                  id: 'run',
                  track_id: 'run',
                  activity_type: 'running',
                  label: 'Laufen',
                  sets: 1,
                  targets: {
                    distance_m: fixed(8000, 500),
                    pace: share(PACE, 1.2, { round_to: 5 }),
                  },
                },
              ],
            },
          ],
        },
      ],
    },
  ],
  rules: [],
  exceptions: [
    { week: 5, session_id: 'long', entry_id: 'run', targets: { distance_m: fixed(6000) } },
  ],
});
