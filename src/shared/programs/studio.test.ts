/*
 * Checks how a studio program is read, fingerprinted and compiled into a preview. The cases start
 * from one shared sample and vary it, either by spreading other fields over it or by editing its
 * JSON text, so the expected values depend on the sample's numbers. They work on copies, which
 * keeps them independent of their order.
 */
import { describe, expect, it } from 'vitest';
import { studioContentFingerprint } from './studio-fingerprint';
import { compileStudioPreview } from './studio-preview';
import { studioSourceSchema } from './studio-source';
import { sampleSource } from './testing/sample-source';

const source = sampleSource('id');

it('reads a program of another writer, which stores null for what is not set', () => {
  const unset = {
    rules: null,
    exceptions: [{ week: 1, session_id: 's', entry_id: 'e', sets: null }],
  };
  const entry = '"sets":2,"notes":null,"activity_type":null';
  const stored = JSON.parse(JSON.stringify({ ...source, ...unset }).replace('"sets":2', entry));
  // `toEqual` ignores undefined properties, so a null that is read as not set matches a sample
  // without that key.
  expect(studioSourceSchema.parse(stored)).toEqual({
    ...source,
    rules: [],
    exceptions: [{ week: 1, session_id: 's', entry_id: 'e', targets: {} }],
  });
});

describe('the fingerprint', () => {
  const edited = (from: string, to: string) => {
    // Without this check, a row whose text no longer occurs in the sample would compare the source
    // with itself and prove nothing.
    expect(JSON.stringify(source)).toContain(from);
    return JSON.parse(JSON.stringify(source).replace(from, to));
  };

  it.each([
    ['"id":"id","name":"Squat cycle"', '"name":"Squat cycle","id":"id"', true],
    [',"exceptions":[]', '', true],
    ['"sets":2', '"sets":2,"notes":"","exercise_id":null', true],
    ['"increment":5', '"increment":5,"rpe_target":0,"bands":[]', true],
    ['"value":5', '"value":5,"round_to":0', true],
    ['"value":5', '"value":5,"round_to":0.5', false],
    ['"sets":2', '"sets":2,"unknown":""', false],
  ])('after %s became %s is the same: %j', (from, to, same) => {
    const [before, after] = [source, edited(from, to)].map((one) =>
      studioContentFingerprint({ wrapped: [one] }),
    );
    expect(before === after).toBe(same);
  });
});

describe('the preview', () => {
  const start_date = '2026-03-02';

  // With a reference of 83, week 1 is 0.7 × 83 = 58.1, rounded to steps of 2.5 as 57.5. Week 2
  // adds 2.5 before rounding: 60.6 becomes 60. In week 3 the exception's 40 stays 40 despite its
  // weekly increment of 9, and 0.1 × 83 = 8.3 gives 8 repetitions.
  it("works out a client's loads week by week, in whole repetitions, with exceptions unchanged", () => {
    const targets = {
      reps: { mode: 'reference', reference_key: 'max', value: 0.1 },
      weight_kg: { mode: 'fixed', value: 40, weekly_increment: 9 },
    } as const;
    const exceptions = [{ week: 3, session_id: 'session', entry_id: 'squat', sets: 1, targets }];
    const preview = compileStudioPreview(
      { ...source, exceptions },
      { start_date, reference_values: { max: 83 } },
    );
    expect(preview.weeks.flatMap((week) => week.sessions)).toMatchObject([
      { date: '2026-03-03', entries: [{ sets: 2, values: { reps: 5, weight_kg: 57.5 } }] },
      { entries: [{ explanations: { weight_kg: '70 % × 1RM (83) + 1 × 2.5 → 60' } }] },
      { date: '2026-03-17', entries: [{ sets: 1, values: { reps: 8, weight_kg: 40 } }] },
    ]);
    expect([preview.session_count, preview.issues]).toEqual([3, []]);
  });

  // The sample names `max` twice, in the squat's weight and in the rule, hence two codes without
  // references. Its single week repeats three times, so an exception in week 4 has no entry.
  it.each([
    // Its rule has lost the test with the session.
    [{ blocks: [] }, ['empty_program', 'unknown_reference']],
    [{ references: [] }, ['unknown_reference', 'unknown_reference']],
    [
      { exceptions: [{ week: 4, session_id: 'session', entry_id: 'squat', targets: {} }] },
      ['exception_without_entry'],
    ],
  ])('with %j finds %j', (change, codes) => {
    const { issues } = compileStudioPreview({ ...source, ...change }, { start_date });
    expect(issues.map(({ code }) => code)).toEqual(codes);
  });
});
