/** What a client can record in a cycle log, with the English and the German label of each token. */
import { isText } from '../core/guards';
import { jsonValue } from '../core/json-column';
import { labelFrom, type TokenLabels } from '../text/token-labels';

/**
 * The only table here that isn't exported: code elsewhere reaches flow labels through
 * `cycleFlowLabel`. `none` is a token of its own, so a day without bleeding can be recorded.
 */
const CYCLE_FLOW_LABELS = {
  none: ['No bleeding', 'Keine Blutung'],
  spotting: ['Spotting', 'Schmierblutung'],
  light: ['Light', 'Leicht'],
  medium: ['Medium', 'Mittel'],
  heavy: ['Heavy', 'Stark'],
} as const satisfies TokenLabels;

export const CYCLE_MOOD_LABELS = {
  happy: ['Happy', 'Glücklich'],
  calm: ['Calm', 'Ruhig'],
  energetic: ['Energetic', 'Energiegeladen'],
  neutral: ['Neutral', 'Neutral'],
  tired: ['Tired', 'Müde'],
  sensitive: ['Sensitive', 'Empfindlich'],
  irritable: ['Irritable', 'Gereizt'],
  anxious: ['Anxious', 'Ängstlich'],
  stressed: ['Stressed', 'Gestresst'],
  sad: ['Sad', 'Traurig'],
} as const satisfies TokenLabels;

export const CYCLE_SYMPTOM_LABELS = {
  cramps: ['Cramps', 'Krämpfe'],
  headache: ['Headache', 'Kopfschmerzen'],
  bloating: ['Bloating', 'Blähungen'],
  fatigue: ['Fatigue', 'Erschöpfung'],
  back_pain: ['Back pain', 'Rückenschmerzen'],
  breast_tenderness: ['Breast tenderness', 'Brustspannen'],
  nausea: ['Nausea', 'Übelkeit'],
  acne: ['Acne', 'Akne'],
  cravings: ['Cravings', 'Heißhunger'],
  insomnia: ['Insomnia', 'Schlaflosigkeit'],
  dizziness: ['Dizziness', 'Schwindel'],
  mood_swings: ['Mood swings', 'Stimmungsschwankungen'],
} as const satisfies TokenLabels;

/**
 * Follows the keys of the table, so a new token needs only its row there. Annotating the table as
 * `TokenLabels` instead of using `satisfies` would lose these exact keys.
 */
export type CycleMood = keyof typeof CYCLE_MOOD_LABELS;
export type CycleSymptom = keyof typeof CYCLE_SYMPTOM_LABELS;

export const cycleFlowLabel = labelFrom(CYCLE_FLOW_LABELS);
export const cycleMoodLabel = labelFrom(CYCLE_MOOD_LABELS);
export const cycleSymptomLabel = labelFrom(CYCLE_SYMPTOM_LABELS);

/** Reads a JSON list, one JSON string, or a list separated by commas. */
export function parseSymptoms(value: string | null | undefined): string[] {
  const parsed = jsonValue(value);
  // Entries that aren't text are dropped without rejecting the list. Tokens aren't checked against
  // `CYCLE_SYMPTOM_LABELS`, so an unknown one stays.
  if (Array.isArray(parsed)) return parsed.filter(isText);
  if (isText(parsed)) return parsed ? [parsed] : [];
  // Without this, the raw text of an object would be split at its commas into false symptoms.
  if (parsed && typeof parsed === 'object') return [];
  // `cramps, acne,` gives `cramps` and `acne`: the empty list that stands for a blank part
  // vanishes in `flatMap`.
  return (value ?? '').split(',').flatMap((part) => part.trim() || []);
}
