import { labelFrom, type TokenLabels } from '../text/token-labels';

/** What a phase of the coaching aims at. */
export const PHASE_INTENTS = [
  'strength',
  'hypertrophy',
  'endurance',
  'cut',
  'bulk',
  'maintenance',
  'peak',
  'recovery',
  'other',
] as const;

export type PhaseIntent = (typeof PHASE_INTENTS)[number];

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
} as const satisfies TokenLabels & Record<PhaseIntent, unknown>;

export const phaseIntentLabel = labelFrom(PHASE_INTENT_LABELS);
