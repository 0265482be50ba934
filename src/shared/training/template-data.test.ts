/*
 * Sends template blobs through the parsers and back through the serializer, and works out the
 * columns of a set table from stored metric schemas and sets. The shared `entry`, `day` and `rule`
 * are valid as they stand, so a case spreads in just the keys it is about.
 */
import { describe, expect, it } from 'vitest';
import { PROGRAM_STUDIO_METRICS } from '../programs/studio-source';
import {
  entryMetricsSchema,
  extractMetricKeys,
  isUsableMetricKey,
  normalizeMetricKey,
  resolveEditorMetricFields,
} from './metric-schema';
import { deserializeSetPrescription } from './set-prescription';
import {
  parseTemplateData,
  parseTemplateProgressionRules,
  serializeTemplateData,
} from './template-data';

/**
 * Has no `kind`, so a rewrite that added one would fail the comparison of texts.
 */
const entry = {
  id: 'e',
  exercise_id: 'x',
  order_index: 0,
  notes: null,
  prescription: { sets: [{ reps: 5 }] },
};
const day = {
  id: 'd',
  name: 'Push',
  day_index: 0,
  order_in_day: 0,
  rrule: null,
  scheduled_time: null,
  notes: null,
};
const rule = {
  id: 'r',
  name: 'Good',
  type: 'linear',
  config: {},
  is_active: false,
  exercise_id: null,
  exercise_name: null,
};
/**
 * The blob goes in a third time as `previous`, from which keys beside the days and rules, such as
 * `authored_by`, come back.
 */
const rewritten = (blob: unknown) =>
  serializeTemplateData(parseTemplateData(blob), parseTemplateProgressionRules(blob), blob);

describe('a template’s data', () => {
  it('comes back byte for byte, with the keys of other apps at every level', () => {
    // The comparison is by text, so a key that moves fails too: `workouts` stands before
    // `progression_rules` here, while the serializer names them the other way round.
    const blob = {
      authored_by: 'mobile',
      version: 1,
      workouts: [
        {
          coach_note_de: 'Los',
          ...day,
          specific_dates: null,
          exercises: [
            { ...entry, video_cue_url: 'u' },
            { ...entry, id: 'damaged', prescription: '{"sets":[{"re' },
          ],
        },
      ],
      progression_rules: [{ ...rule, review_policy: 'weekly' }],
    };
    const text = JSON.stringify(blob);
    for (const stored of [blob, text]) expect(JSON.stringify(rewritten(stored))).toBe(text);
  });

  it('reads the dates and steps that a row holds as their text', () => {
    const specific_dates = '["2027-01-05"]';
    const [dated] = parseTemplateData({ workouts: [{ ...day, specific_dates }] });
    const progression_rules = [{ ...rule, config: '{"weightIncrementKg":1}' }];
    const [stepped] = parseTemplateProgressionRules({ progression_rules });
    expect(dated?.specific_dates).toEqual(['2027-01-05']);
    expect(stepped?.config).toEqual({ weightIncrementKg: 1 });
  });

  it('drops broken rules, and does not bring deleted ones back', () => {
    const blob = { progression_rules: [{ ...rule, name: ' ' }, { name: 'No type' }, null, rule] };
    expect(parseTemplateProgressionRules(blob).map(({ name }) => name)).toEqual(['Good']);
    // The blob still holds its rules, and the empty list has to win over them.
    expect(serializeTemplateData([], [], blob)).toEqual({ version: 1, workouts: [] });
  });

  // An `activity_type` without a kind goes, as the entry isn't an activity. An unknown kind is
  // written as `exercise`, because the stored entry had one. An activity loses its `exercise_id`.
  it.each([
    [{ activity_type: 'running' }, {}],
    [{ kind: 'superset' }, { kind: 'exercise' }],
    [
      { kind: 'activity', activity_type: 'RUNNING' },
      { kind: 'activity', activity_type: 'running', exercise_id: null },
    ],
  ])('writes the entry %j as %j', (stored, written) => {
    const { workouts } = rewritten({
      workouts: [{ ...day, exercises: [{ ...entry, ...stored }] }],
    });
    expect(workouts).toEqual([{ ...day, exercises: [{ ...entry, ...written }] }]);
  });
});

describe('the columns of a set table', () => {
  // Known metrics come first in an order of their own, then unknown ones as stored: `zzz` stays
  // before `aaa`. In the last case `fields` wins over `metrics`, so `pace` is missing, and the set
  // adds three columns for values it holds.
  it.each([
    [undefined, [], ['weight', 'reps']],
    ['{"metrics":["zzz","aaa","rest",{"key":"reps"}]}', [], ['reps', 'rest', 'zzz', 'aaa']],
    [
      { fields: [{ key: 'reps' }], metrics: ['pace'] },
      [{ expectedRPE: 8, customMetrics: { rir: 2 }, extras: { tempo: '30X0' } }],
      ['reps', 'rpe', 'rir', 'tempo'],
    ],
  ])('of %j and %j are %j', (schema, sets, keys) => {
    expect(resolveEditorMetricFields(schema, sets).map(({ key }) => key)).toEqual(keys);
  });

  it.each(PROGRAM_STUDIO_METRICS)('show the target "%s" of a programme', (metric) => {
    const set = deserializeSetPrescription({ [metric]: 3 });
    // One column is `tempo`, the other has to come from the set.
    expect(resolveEditorMetricFields({ metrics: ['tempo'] }, [set])).toHaveLength(2);
  });

  it('names a custom metric as the entry does, and else as its exercise does', () => {
    const exercise = { fields: [{ key: 'grip', label: 'Griff', unit: 'cm' }] };
    // The definitions merge by property: the label is the entry's, and the unit, which it lacks,
    // is the exercise's.
    const prescription = { sets: [], metricFieldDefs: { grip: { label: 'Weite' } } };
    expect(
      resolveEditorMetricFields(entryMetricsSchema(['grip'], prescription, exercise), []),
    ).toMatchObject([{ label: 'Weite', unit: 'cm' }]);
  });

  it('reads a malformed schema as none, and refuses custom metrics that would overwrite a field', () => {
    expect(extractMetricKeys('{nope')).toEqual([]);
    expect(
      [' Grip Width ', 'Weight kg', 'Notes', 'Reps', '--']
        .map(normalizeMetricKey)
        .filter(isUsableMetricKey),
    ).toEqual(['grip_width', 'reps']);
  });
});
