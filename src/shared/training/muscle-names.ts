import { languageOf } from '../text/language';
import { MUSCLE_MAP_REGIONS } from './muscle-regions';
import { muscleDisplayName, muscleFullName, wholeMuscleOf } from './muscle-taxonomy';

/**
 * Muscles that the map shows in several regions, and the parts of muscles. All others have a region
 * of their own, or a Latin name that serves both languages.
 */
const GERMAN_NAMES: Readonly<Record<string, string>> = {
  deltoid: 'Deltamuskel',
  hamstrings: 'Beinbeuger',
  pectoralis_major: 'Großer Brustmuskel',
  quadriceps: 'Quadrizeps',
  rectus_abdominis: 'Gerader Bauchmuskel',
  trapezius: 'Trapezmuskel',
  triceps_brachii: 'Trizeps',
  long_head: 'langer Kopf',
  short_head: 'kurzer Kopf',
  medial_head: 'innerer Kopf',
  lateral_head: 'äußerer Kopf',
  sternal_head: 'Brustbeinanteil',
  abdominal_head: 'Bauchanteil',
  upper_fibers: 'obere Fasern',
  lower_fibers: 'untere Fasern',
  external: 'äußere',
  internal: 'innere',
};

/** Names a muscle beside its region: "Long Head". */
export function musclePartName(id: string, language: string): string {
  const part = id.slice(id.lastIndexOf('.') + 1);
  const german = languageOf(language) === 'de' && GERMAN_NAMES[part];
  return german || muscleDisplayName(id);
}

/** Names the whole muscle: by its region where the map has it in one piece. */
export function muscleIdLabel(id: string, language: string): string {
  const whole = wholeMuscleOf(id);
  const [region, ...others] = MUSCLE_MAP_REGIONS.filter(({ muscles }) =>
    muscles.some((muscle) => wholeMuscleOf(muscle) === whole),
  );
  const isOnePiece =
    others.length === 0 && region?.muscles.every((muscle) => wholeMuscleOf(muscle) === whole);
  return region && isOnePiece ? region[languageOf(language)] : musclePartName(whole, language);
}

/** In German a muscle has the name of its region on the map, in English its full Latin one. */
export function muscleName(id: string, language: string): string {
  if (languageOf(language) !== 'de') return muscleFullName(id);
  const region = MUSCLE_MAP_REGIONS.find(({ muscles }) => muscles.includes(id));
  if (!region) return wholeMuscleOf(id) === id ? muscleIdLabel(id, language) : muscleFullName(id);
  return region.muscles.length === 1 ? region.de : `${region.de} (${musclePartName(id, language)})`;
}

/** Each muscle is in many exercises, and naming it searches the whole map. */
const shownNames = new Map<string, readonly string[]>();

/** All that the cards and filters call a muscle, in both languages. */
export function shownMuscleNames(id: string): readonly string[] {
  const known = shownNames.get(id);
  if (known) return known;
  const names = ['de', 'en'].flatMap((language) => [
    muscleIdLabel(id, language),
    muscleName(id, language),
  ]);
  shownNames.set(id, names);
  return names;
}
