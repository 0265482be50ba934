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
