/*
 * Puts a behaviour pair into words: its name, its difference, a full sentence comparing days with
 * and without it, or what is still missing. The sentence builds on the naming function and asks it
 * for the form that fits inside a sentence.
 */
import { isOneOf } from '@shared/core/guards';
import type { BehaviourPair } from '@shared/insights/behaviour';
import { formatFixed } from '@/lib/format/numbers';
import { orDash, signed } from './pack-format';
import { codeName, signedPoints, type Translate } from './translate';

/**
 * Points are shown whole and other units to one decimal, so both means in a sentence have equal
 * precision.
 */
const decimalsOf = (unit: string): number => (unit === 'points' ? 0 : 1);

/** A client's own name for a behaviour is data, and is never translated. */
export function variableName(
  pair: BehaviourPair,
  t: Translate,
  place: 'family' | 'inSentence' = 'family',
): string {
  const family = pair.variable_family;
  // Only these two families have translated names. Others show their label, or their key if the
  // label is empty.
  if (isOneOf(['workout', 'supplement_any'], family)) return t(`behaviour.${place}.${family}`);
  return pair.variable_label || pair.variable_key;
}

export const formatDifference = (value: number | null, unit: string, t: Translate): string =>
  orDash(value, (change) =>
    unit === 'points'
      ? signedPoints(change, t)
      : `${signed(change)} ${codeName(t, 'behaviour.unit', unit)}`,
  );

export function behaviourSentence(pair: BehaviourPair, t: Translate): string {
  const { target_key: key, target_unit: unit } = pair;
  // Two targets have a sentence of their own; the rest share the generic one.
  return t(`behaviour.sentence.${isOneOf(['recovery_score', 'rpe_gap'], key) ? key : 'generic'}`, {
    days: pair.n_with,
    name: variableName(pair, t, 'inSentence'),
    target: codeName(t, 'behaviour.target', key),
    with: formatFixed(pair.mean_with, decimalsOf(unit)),
    without: formatFixed(pair.mean_without, decimalsOf(unit)),
  });
}

/** What a pair without a figure still needs. With both sides full, the server says why. */
export function missingBasis(pair: BehaviourPair, t: Translate): string {
  const needs = [
    pair.missing_with > 0 && t('behaviour.needsWith', { count: pair.missing_with }),
    pair.missing_without > 0 && t('behaviour.needsWithout', { count: pair.missing_without }),
  ];
  // A side that lacks nothing leaves false and is dropped. With 3 missing and 0 missing, only the
  // first text remains; with 0 and 0 the join is empty and the server's note is used.
  return needs.filter(Boolean).join(' · ') || pair.pairing_note;
}
