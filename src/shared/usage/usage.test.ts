/*
 * Pins down what may pass from a window into a report. Signals are tested for their shape and
 * names, props for what is left after filtering, and the two small rules for counts and for
 * collecting at all through tables of inputs and results. Free text such as 'Anna' stands for what
 * must not get through.
 */
import { describe, expect, it } from 'vitest';
import { productUsageAllowed } from './collection';
import { countBucket } from './count-bucket';
import { sanitizeUsageProps, validUsageSignal } from './signals';

describe('a signal', () => {
  // The capitals show that the id's letter case doesn't matter.
  const flow = { name: 'coach_tour', flowId: '6F9619FF-8B86-4011-B42D-00C04FC964FF' };

  // The theme 'Anna' is accepted here because props are filtered later, not judged with the
  // signal.
  it.each([
    { kind: 'screen', screen: 'client_list' },
    { kind: 'feature', name: 'kb_assigned' },
    { kind: 'feature', name: 'theme_changed', screen: undefined, props: { theme: 'Anna' } },
    { kind: 'flow_start', ...flow, screen: 'home' },
    { kind: 'flow_end', ...flow, result: 'failed' },
  ])('is accepted: %j', (signal) => expect(validUsageSignal(signal)).toBe(true));

  // 'constructor' exists on every plain object by inheritance, so it proves that inherited keys
  // don't count as names.
  it.each([
    null,
    { kind: 'screen' },
    { kind: 'screen', screen: 'constructor' },
    { kind: 'feature', name: 'kb_assigned', label: 'Anna' },
    { kind: 'feature', name: 'kb_assigned', screen: 'client-42' },
    { kind: 'feature', name: 'coach_tour' },
    { kind: 'flow_start', ...flow, name: 'workout' },
    { kind: 'flow_start', ...flow, flowId: '1234' },
    { kind: 'flow_end', ...flow, result: 'failed', screen: 'home' },
    { kind: 'flow_end', ...flow },
  ])('is refused: %j', (signal) => expect(validUsageSignal(signal)).toBe(false));
});

it.each([
  ['event', 'plan_saved', { name: 'Anna', mode: 'Anna', domain: 'habit' }, { domain: 'habit' }],
  ['event', 'plan_saved', { constructor: 'ok', outcome: ['ok'] }, undefined],
  ['flow', 'client_invite', { outcome: 'limit' }, { outcome: 'limit' }],
  ['flow', 'plan_saved', { outcome: 'ok' }, undefined],
  ['event', 'plan_saved', null, undefined],
] as const)('of the %s %s with %j reports %j', (kind, name, raw, props) =>
  expect(sanitizeUsageProps(kind, name, raw)).toEqual(props),
);

// `NaN` fails `count > 0` and lands in '0'.
it('reports counts in buckets', () =>
  expect([Number.NaN, 0, 1, 5, 6, 20, 21].map(countBucket).join(' ')).toBe(
    '0 0 1 2_5 6_20 6_20 21_plus',
  ));

it.each([
  ['quorvandel', true, true, true],
  ['quorvandel', true, false, false],
  ['quorvandel', false, true, false],
  ['tallowbrink', true, true, false],
] as const)('in %s, packaged %s, enabled %s, collects: %s', (flavor, packaged, enabled, allowed) =>
  expect(productUsageAllowed(flavor, packaged, enabled)).toBe(allowed),
);
