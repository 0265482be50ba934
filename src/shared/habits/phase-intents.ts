/*
 * Keeps the phase intents in one table of English and German labels and derives the key type, the
 * key list and the label lookup from it, so a new entry reaches all three.
 */
import { labelFrom, type TokenLabels } from '../text/token-labels';

/** What a phase of the coaching aims at. */
export const PHASE_INTENT_LABELS = {
  strength: ['Strength', 'Kraft'],
  hypertrophy: ['Hypertrophy', 'Muskelaufbau'],
  endurance: ['Endurance', 'Ausdauer'],
  cut: ['Cut', 'Definition'],
  bulk: ['Bulk', 'Masseaufbau'],
  maintenance: ['Maintenance', 'Erhaltung'],
  peak: ['Peak', 'Höhepunkt'],
  recovery: ['Recovery', 'Erholung'],
  other: ['Other', 'Sonstiges'],
} as const satisfies TokenLabels;

export type PhaseIntent = keyof typeof PHASE_INTENT_LABELS;
/**
 * Follows the order of the entries above.
 */
export const PHASE_INTENTS = Object.keys(PHASE_INTENT_LABELS) as readonly PhaseIntent[];

export const phaseIntentLabel = labelFrom(PHASE_INTENT_LABELS);
