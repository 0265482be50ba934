/*
 * Maps phases, moods and symptoms to their icons and colours, for the phase card and the log rows.
 */
import type { CycleMood, CycleSymptom } from '@shared/cycle/tokens';
import type { IconName } from '@/components/ui/uicon';
import type { CyclePhase } from './cycle-phase';

/**
 * A full record: a phase added to `CyclePhase` fails to compile until it has a value in each
 * table.
 */
type ByPhase<Value> = Readonly<Record<CyclePhase, Value>>;

export const PHASE_ICONS: ByPhase<IconName> = {
  menstrual: 'droplet',
  follicular: 'trending-up',
  ovulation: 'sun',
  luteal: 'moon',
};

export const PHASE_COLORS: ByPhase<string> = {
  menstrual: 'text-danger-ink',
  follicular: 'text-success-ink',
  ovulation: 'text-warning-ink',
  luteal: 'text-purple-ink',
};

export const PHASE_BG_COLORS: ByPhase<string> = {
  menstrual: 'bg-danger-surface',
  follicular: 'bg-success-surface',
  ovulation: 'bg-warning-surface',
  luteal: 'bg-purple/14',
};

/**
 * The entries are checked against the known moods, but the exported type accepts any string, so
 * stored text can be looked up without a cast.
 */
export const MOOD_ICONS: ReadonlyMap<string, IconName> = new Map<CycleMood, IconName>([
  ['happy', 'smile'],
  ['calm', 'sun'],
  ['energetic', 'lightning'],
  ['neutral', 'minus-circle'],
  ['tired', 'moon'],
  ['sensitive', 'heart'],
  ['irritable', 'flame'],
  ['stressed', 'pulse'],
]);

/**
 * Need not be complete: a symptom without an entry is shown by its label alone.
 */
export const SYMPTOM_ICONS: ReadonlyMap<string, IconName> = new Map<CycleSymptom, IconName>([
  ['cramps', 'lightning'],
  ['fatigue', 'trending-down'],
  ['cravings', 'cutlery'],
  ['insomnia', 'moon'],
  ['dizziness', 'rotate'],
  ['mood_swings', 'swap'],
]);
