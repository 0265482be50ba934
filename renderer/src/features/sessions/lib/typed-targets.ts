/** What was typed into sets and could not be saved, in words that its trainer can type again. */

import { METRIC_FIELD_ORDER } from '@shared/training/metric-fields';
import { metricFieldOf } from '@shared/training/metric-schema';
import type { SetPrescription } from '@shared/training/set-prescription';
import type { TFunction } from 'i18next';
import {
  numberText,
  repsText,
  type SetRowSemantics,
  tempoText,
  toSetColumn,
} from '@/features/workouts/lib/set-cells';
import { changedFields } from '@/lib/changed-fields';
import { enumLabel } from '@/lib/enum-label';
import type { UnitSystem } from '@/lib/format';

/**
 * An undefined or empty text stands for a figure without words: figuresInWords skips it, so no
 * label appears without a value.
 */
type Figures = Readonly<Record<string, string | undefined>>;

/** "Weight 85, Reps 8" */
export const figuresInWords = (t: TFunction, figures: Figures): string =>
  Object.entries(figures)
    .flatMap(([key, text]) =>
      text ? `${enumLabel(t, 'metricField', key, metricFieldOf(key, null).label)} ${text}` : [],
    )
    .join(', ');

function figuresOf(set: SetPrescription, semantics: SetRowSemantics, units: UnitSystem): Figures {
  // The Set keeps first insertions, so the shared order comes first and the set's own custom
  // metrics follow, none of them twice.
  const keys = new Set([...METRIC_FIELD_ORDER, ...Object.keys(set.customMetrics ?? {})]);
  const cells = Array.from(keys, (key) => [
    key,
    numberText(set, toSetColumn(metricFieldOf(key, null), semantics, units)),
  ]);
  // Spread last, reps and tempo replace a cell of the same key, since each has a text function of
  // its own. The order of keys here is the order of the words.
  return { ...Object.fromEntries(cells), reps: repsText(set), tempo: tempoText(set) };
}

/** One line for each changed set: "Squat, Set 2: Weight 85, Reps 8". */
export const changedSetsInWords = (
  t: TFunction,
  name: string,
  [before, after]: readonly [readonly SetPrescription[], readonly SetPrescription[]],
  semantics: SetRowSemantics,
  units: UnitSystem,
): string[] =>
  after.flatMap((set, index) => {
    // A set added at the end has no counterpart, so it is compared with an empty one: with two
    // sets before and three after, index 2 yields {}.
    const earlier: SetPrescription = before[index] ?? {};
    const figures = changedFields(
      figuresOf(set, semantics, units),
      figuresOf(earlier, semantics, units),
    );
    // Unchanged or emptied notes give a falsy value, which filter(Boolean) drops below, so no
    // stray comma is joined.
    const notes = set.notes !== earlier.notes && set.notes;
    const words = [figuresInWords(t, figures), notes].filter(Boolean).join(', ');
    return words
      ? `${name}, ${t(`workouts.setEditor.${semantics}.numbered`, { number: index + 1 })}: ${words}`
      : [];
  });
