/*
 * Turns a fixed set of words into English or German text, alone or behind a number. The keys of
 * the main table form the type that callers must use, so a word without a translation doesn't
 * compile. A lookup first chooses between the singular and the main form by the count, then picks
 * the language by position.
 */
import { LANGUAGES, type Language } from '@shared/text/language';

/**
 * The order must match that of LANGUAGES, whose index is used to read a pair.
 */
type Pair = readonly [en: string, de: string];

const S = {
  workout: ['Workout', 'Workout'],
  workoutInProgress: ['in progress', 'läuft'],
  workoutAbandoned: ['abandoned', 'abgebrochen'],
  exercises: ['exercises', 'Übungen'],
  sets: ['sets', 'Sätze'],
  supplements: ['Supplements', 'Supplemente'],
  taken: ['taken', 'genommen'],
  additionalTaken: ['taken additionally', 'zusätzlich genommen'],
  additionalSkipped: ['skipped additionally', 'zusätzlich ausgelassen'],
  skipped: ['skipped', 'ausgelassen'],
  missed: ['missed', 'verpasst'],
  survey: ['Check-in', 'Check-in'],
  newGoal: ['New goal', 'Neues Ziel'],
  goalReached: ['Goal reached', 'Ziel erreicht'],
  phaseStarted: ['Phase started', 'Phase gestartet'],
  phaseEnded: ['Phase ended', 'Phase beendet'],
  days: ['days', 'Tage'],
  until: ['until', 'bis'],
  noteAdded: ['Note added', 'Notiz hinzugefügt'],
  periodStarted: ['Period started', 'Periode begonnen'],
  cycleLog: ['Cycle log', 'Zyklus-Eintrag'],
  items: ['items', 'Einträge'],
  breakfast: ['Breakfast', 'Frühstück'],
  lunch: ['Lunch', 'Mittagessen'],
  dinner: ['Dinner', 'Abendessen'],
  snack: ['Snack', 'Snack'],
  meal: ['Meal', 'Mahlzeit'],
  otherMeal: ['Other meal', 'Weitere Mahlzeit'],
  habitCompleted: ['completed', 'erledigt'],
  habitSkipped: ['skipped', 'ausgelassen'],
  habitMissed: ['missed', 'verpasst'],
  habitFrozen: ['frozen', 'pausiert'],
  habit: ['Habit', 'Gewohnheit'],
  yes: ['Yes', 'Ja'],
  no: ['No', 'Nein'],
} as const satisfies Record<string, Pair>;

export type Word = keyof typeof S;

/**
 * Only words whose form changes at one need an entry; "taken" has none and gives "1 taken".
 */
const SINGULAR: Partial<Record<Word, Pair>> = {
  exercises: ['exercise', 'Übung'],
  sets: ['set', 'Satz'],
  days: ['day', 'Tag'],
  items: ['item', 'Eintrag'],
};

export function label(word: Word, language: Language, count?: number): string {
  // Zero or no count takes the main form, as in "0 sets".
  const pair = (count === 1 && SINGULAR[word]) || S[word];
  // A language that isn't listed has index -1, which finds nothing and falls back to English.
  return pair[LANGUAGES.indexOf(language)] ?? pair[0];
}

/** "3 sets". */
export const counted = (count: number, word: Word, language: Language): string =>
  `${count} ${label(word, language, count)}`;
