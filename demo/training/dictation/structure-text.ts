import { randomUUID } from 'node:crypto';
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { EXERCISE_SEARCH_BANDS, exerciseMatchBand } from '@shared/exercises/ranking';
import { ACTIVITY_TYPES } from '@shared/training/activity-types';
import type {
  DictationCandidate,
  DictationDay,
  DictationDraft,
  DictationEntry,
  PlanDictationExistingDay,
} from '@shared/training/dictation-draft';
import { readSets } from './read-sets';

export interface DictationContext {
  readonly exercises: readonly ExerciseListItem[];
  readonly existingDays: readonly PlanDictationExistingDay[];
  readonly language: string;
}

const WEEKDAYS = {
  MO: 'monday|montags?',
  TU: 'tuesday|dienstags?',
  WE: 'wednesday|mittwochs?',
  TH: 'thursday|donnerstags?',
  FR: 'friday|freitags?',
  SA: 'saturday|samstags?',
  SU: 'sunday|sonntags?',
};
const weekday = (words: string) => new RegExp(String.raw`\b(?:${words})\b`, 'gi');

const BANDS = ['exact', 'prefix', 'word', 'weak'] as const;
const MAX_CANDIDATES = 5;

const isSame = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();

/** "Monday Push": its weekdays, and the rest as its name. */
function readDay(heading: string, { existingDays }: DictationContext): DictationDay {
  const codes = Object.entries(WEEKDAYS).flatMap(([code, words]) =>
    weekday(words).test(heading) ? code : [],
  );
  const name = heading
    .replace(weekday(`${Object.values(WEEKDAYS).join('|')}|and|und`), '')
    .replace(/[\s,]+/g, ' ')
    .trim();
  return {
    id: randomUUID(),
    existing_day_id: existingDays.find((day) => isSame(day.name, name))?.id ?? null,
    name: name || null,
    rrule: codes.length > 0 ? `FREQ=WEEKLY;BYDAY=${codes.join(',')}` : null,
    entries: [],
  };
}

function resolve(
  spoken: string,
  { exercises, language }: DictationContext,
): DictationEntry['resolution'] {
  const candidates: DictationCandidate[] = BANDS.flatMap((band) =>
    exercises
      .filter((exercise) => exerciseMatchBand(exercise, spoken) === EXERCISE_SEARCH_BANDS[band])
      .map((exercise) => ({
        exercise_id: exercise.id,
        name: exerciseDisplayName(exercise, language),
        band,
      }))
      .sort((a, b) => a.name.localeCompare(b.name)),
  ).slice(0, MAX_CANDIDATES);
  const [best, second] = candidates;
  if (!best) return { status: 'unmatched', exercise_id: null, candidates };
  const isClear = !second || (best.band === 'exact' && second.band !== 'exact');
  return isClear
    ? { status: 'matched', exercise_id: best.exercise_id, candidates }
    : { status: 'ambiguous', exercise_id: null, candidates };
}

/** The name is the text before the first number; a note is in brackets. */
function readEntry(source_text: string, context: DictationContext): DictationEntry | null {
  const notes = /\((.*)\)/.exec(source_text)?.[1] ?? null;
  const [, name = '', targets = ''] = /^(\D*)(.*)$/.exec(source_text.replace(/\(.*\)/, '')) ?? [];
  const spoken_name = name.trim();
  if (!spoken_name) return null;
  const activity = ACTIVITY_TYPES.find(
    ({ de, en }) => isSame(de, spoken_name) || isSame(en, spoken_name),
  );
  return {
    id: randomUUID(),
    kind: activity ? 'activity' : 'exercise',
    spoken_name,
    source_text,
    resolution: activity
      ? { status: 'matched', exercise_id: null, candidates: [] }
      : resolve(spoken_name, context),
    activity_type: activity?.key ?? null,
    sets: readSets(targets),
    notes,
  };
}

/** A heading with a colon begins a day; commas, semicolons and lines part its entries. */
export function structureText(
  text: string,
  context: DictationContext,
): Pick<DictationDraft, 'plan' | 'warnings'> {
  const days: DictationDay[] = [];
  const warnings: DictationDraft['warnings'] = [];
  for (const line of text.split(/\n|\.(?:\s+|$)/)) {
    const [, heading, body = ''] = /^(?:([^:]+):)?(.*)$/.exec(line.trim()) ?? [];
    if (heading || days.length === 0) days.push(readDay(heading ?? '', context));
    for (const fragment of body
      .split(/;|,(?!\d)/)
      .map((each) => each.trim())
      .filter(Boolean)) {
      const entry = readEntry(fragment, context);
      if (entry) days.at(-1)?.entries.push(entry);
      else
        warnings.push({
          code: 'unparsed_fragment',
          message: 'No exercise is named',
          text: fragment,
        });
    }
  }
  return {
    plan: {
      name: null,
      description: null,
      sequential: false,
      days: days.filter((day) => day.entries.length > 0),
    },
    warnings,
  };
}
