/*
 * Feeds single measurements to the attention rules and checks which fire, with what rounded value
 * and ratio. The cases sit on or just beside a limit, so a changed threshold or minimum shows up
 * here.
 */
import { expect, it } from 'vitest';
import { evaluateAttention } from './attention';

/**
 * Fires as it stands, with exactly the two samples required; the cases below change one field at a
 * time.
 */
const drift = { value: -2.54, samples: 2, spanDays: 5 };

// The last case lists the logging gap first but expects the contract first, since the rule order
// decides.
it.each([
  [{ training_miss: { value: 50, denominator: 2 } }, []],
  [{ training_miss: { value: 50, denominator: 3 } }, [[50, 1.25]]],
  [{ weight_drift: drift }, [[-2.5, 1.27]]],
  [{ weight_drift: { ...drift, spanDays: 3 } }, []],
  [{ weight_drift: { ...drift, phaseIntent: 'cut' } }, []],
  [{ weight_drift: { ...drift, value: 3, phaseIntent: 'bulk' } }, []],
  [{ weight_drift: { ...drift, phaseIntent: 'hypertrophy' } }, [[-2.5, 1.27]]],
  [{ client_response_latency: { value: 800, samples: 2 } }, []],
  [{ checkin_completion: { value: 0 }, contract_days_left: { value: null } }, []],
  [
    { logging_gap: { value: 4 }, contract_days_left: { value: 14 } },
    [
      [14, 0],
      [4, 1],
    ],
  ],
])('%j fires with the values and ratios %j', (measurements, fired) => {
  // A null tenure counts as long enough, so only the measurements decide.
  const { factors } = evaluateAttention(measurements, null);
  expect(factors.map(({ value, ratio }) => [value, ratio])).toEqual(fired);
});

// Seven days is the first tenure that is judged; a gap of 8 against a threshold of 4 gives 2.
it.each([
  [6, { triggeredCount: 0, worstRatio: 0, suppressedByMinData: true }],
  [7, { triggeredCount: 1, worstRatio: 2, suppressedByMinData: false }],
])('a client of %i days', (tenure, result) =>
  expect(evaluateAttention({ logging_gap: { value: 8 } }, tenure)).toMatchObject(result),
);
