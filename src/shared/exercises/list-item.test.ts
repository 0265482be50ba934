/*
 * Pins how stored exercise rows become list items, from the tolerant reading of JSON columns to
 * names, subtitles and translated texts. The column parsers are tested alone with odd input, while
 * the variant tests run a row through `toExerciseListItem` and then `enrichExerciseListItem`, the
 * order in which the two build on each other. The language tests cover the fallback from region to
 * base language to the exercise's own text.
 */
import { describe, expect, it } from 'vitest';
import { normalizeEquipmentClasses } from './equipment-classes';
import { parseMediaRefs, parseMuscleEngagements } from './exercise-columns';
import { enrichExerciseListItem, toExerciseListItem } from './list-item';
import { exerciseDisplayName, exerciseText } from './localized-texts';
import { normalizeExerciseBaseName } from './variant-names';

describe('JSON columns', () => {
  const list = [{ muscle_id: 'legs.soleus', engagement_percentage: 60, role: 'secondary' }];

  // The bare list, its envelope and the envelope as JSON text give the same single entry.
  // Truncated JSON, a number, a null entry and an entry without a muscle id give an empty list and
  // don't throw.
  it.each([
    [list, 1],
    [{ muscle_engagements: list }, 1],
    [JSON.stringify({ muscle_engagements: list }), 1],
    ['{"muscle', 0],
    [7, 0],
    [[null, { role: 'primary' }], 0],
  ])('reads engagements from %j', (stored, count) => {
    expect(parseMuscleEngagements(stored)).toHaveLength(count);
  });

  // A figure outweighs the stored role: 60 is 'primary' although the row says 'stabilizer'. Of two
  // figures, `engagement_percentage` wins over `intensity`, so 90 counts and not 20. Only without
  // a figure does the role supply the number, and the unknown 'agonist' is read as 'secondary'
  // with 45.
  it.each([
    [{ engagement_percentage: 60, role: 'stabilizer' }, 'primary', 60],
    [{ intensity: 20, engagement_percentage: 90 }, 'primary', 90],
    [{ intensity: 19 }, 'stabilizer', 19],
    [{ engagementPercentage: 80 }, 'primary', 80],
    [{ role: 'stabilizer' }, 'stabilizer', 15],
    [{ role: 'primary' }, 'primary', 75],
    [{ role: 'agonist' }, 'secondary', 45],
  ])('gives %j the role %s', (entry, role, intensity) => {
    // The entries carry no muscle name, so the id has to stand in for it.
    expect(parseMuscleEngagements([{ muscleId: 'legs.soleus', ...entry }])).toMatchObject([
      { role, intensity, muscleName: 'legs.soleus' },
    ]);
  });

  // The first entry has no address, so its id serves as `url` too, and its `media_type` wins over
  // `type`. The second has neither address nor id and is dropped.
  it('reads media by address or id', () => {
    const stored = [
      { media_id: 'm1', media_type: 'video', type: 'clip', thumbnail_url: 't' },
      { label: 'nothing' },
      { url: 'u', type: 'youtube' },
    ];
    expect(parseMediaRefs(stored)).toEqual([
      { type: 'video', url: 'm1', mediaId: 'm1', thumbnailUrl: 't' },
      { type: 'youtube', url: 'u' },
    ]);
  });

  // BODYWEIGHT comes first although it is stored after CABLE, so the order isn't that of the
  // input.
  it('keeps known equipment classes, once and in order', () => {
    expect(normalizeEquipmentClasses('["CABLE","JETPACK","BODYWEIGHT","CABLE"]')).toEqual([
      'BODYWEIGHT',
      'CABLE',
    ]);
  });
});

describe('variants', () => {
  // A brand goes only as a whole word: 'Nord' leaves 'Nordic Curl' alone. Likewise 'Impactful
  // Jump' and the bare 'Impact' keep their full names.
  it.each([
    ['Nord Stahl 4012B  Leverage Chest Press (CP-2.1)', ['Nord', 'nord stahl'], 'Chest Press'],
    ['Nordic Curl', ['Nord'], 'Nordic Curl'],
    ['plate   loaded Row', [], 'Row'],
    ['Impactful Jump', [], 'Impactful Jump'],
    ['Impact', [], 'Impact'],
  ])('%j of %j is named %j', (name, brands, expected) => {
    expect(normalizeExerciseBaseName(name, brands)).toBe(expected);
  });

  // The parent's 'Leg Press (45)' loses its bracket and beats the row's own name. ' nord ' merges
  // with 'Nord', the equipment that merely repeats the row's name stays out of the subtitle, and
  // 'strength' is no equipment class.
  it("takes the parent's name and lists equipment before brands", () => {
    const row = { id: 'v', name: 'Nord 12 Press', source_template_id: 'p' };
    const item = enrichExerciseListItem(toExerciseListItem(row), row, {
      parent: { name: 'Leg Press (45)' },
      brandNames: ['Nord', ' nord '],
      equipmentNames: ['nord 12 press', 'Sled'],
      equipmentClasses: ['SELECTORIZED', 'strength'],
    });
    expect(item).toMatchObject({
      displayName: 'Leg Press',
      displaySubtitle: 'Sled • Nord',
      canonicalExerciseId: 'p',
      equipmentClasses: ['SELECTORIZED'],
      isVariant: true,
    });
  });

  // With neither brand nor parent the name is only trimmed. The number and the bracket, which a
  // variant's name may lose, stay.
  it('leaves the name of any other exercise alone', () => {
    const row = { id: 'e', name: ' 90 Degree Hold (Wall) ' };
    expect(enrichExerciseListItem(toExerciseListItem(row), row).displayName).toBe(
      '90 Degree Hold (Wall)',
    );
  });
});

describe('languages', () => {
  // 'de-AT' has no entry and takes 'de'. French has neither, so `displayName` is used before
  // `name`.
  it.each([
    ['de_CH', 'Kniebügi'],
    ['de-AT', 'Kniebeuge'],
    ['fr', 'Squat'],
  ])('names an exercise in %s', (language, expected) => {
    const nameI18n = { de: 'Kniebeuge', 'de-ch': 'Kniebügi' };
    expect(
      exerciseDisplayName({ name: 'X 1 Squat', displayName: 'Squat', nameI18n }, language),
    ).toBe(expected);
  });

  // The Swiss description is blank, so that text alone comes from 'de' while the instructions stay
  // Swiss. The French row is deleted and therefore ignored, which leaves the own description and
  // no instructions.
  it.each([
    ['de_CH', 'deutsch', 'schwiizer'],
    ['fr', 'own', null],
  ])('falls back text by text in %s', (language, displayDescription, displayInstructions) => {
    const rows = [
      { language_code: 'de', description: ' deutsch ', instructions: 'hochdeutsch' },
      { language_code: 'de-CH', description: ' ', instructions: 'schwiizer' },
      { language_code: 'fr', description: 'supprimé', deleted_at: '2026-01-01T00:00:00Z' },
    ];
    expect(exerciseText(rows, language, { description: 'own' })).toEqual({
      displayDescription,
      displayInstructions,
    });
  });
});
