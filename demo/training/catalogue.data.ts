/*
 * Fills the demo's tables with what belongs to the exercise library: equipment, German texts, a
 * few further exercises and pictures. The entry point takes the seed and the add functions from
 * its context and hands the same context to its helpers. Ids are worked out of names and keys
 * through the seed, so rows can refer to each other without looking anything up, and a changed key
 * means a different row.
 */
import type { EquipmentClass } from '@shared/exercises/equipment-classes';
import type { DataContext } from '../data/demo-data';
import { EXERCISES, type ExerciseKey, exerciseId } from '../data/exercises.data';
import { squat } from '../media/drawings';
import { exerciseFigure } from '../media/exercise-drawings';
import { jpegOf } from '../media/rendering';

/**
 * Each entry is a piece of equipment, its class and the exercises that use it. An exercise may
 * stand under several pieces, since the id of a link is made from both.
 */
const EQUIPMENT: readonly (readonly [name: string, EquipmentClass, ...usedBy: ExerciseKey[]])[] = [
  ['Langhantel', 'FREE_WEIGHTS', 'squat', 'bench', 'deadlift', 'press', 'row', 'hipThrust'],
  ['Kurzhanteln', 'FREE_WEIGHTS', 'lunge', 'curl'],
  ['Kabelzug', 'CABLE', 'pulldown', 'cableFly', 'facePull', 'pushdown'],
  ['Beinpresse', 'SELECTORIZED', 'legPress'],
  ['Klimmzugstange', 'BODYWEIGHT', 'pullup'],
];

/**
 * The key comes first and has to be one of the library's exercises, which the compiler checks; the
 * instructions may be left out.
 */
type Texts = readonly [ExerciseKey, description: string, instructions?: string];

const GERMAN_TEXTS: readonly Texts[] = [
  [
    'squat',
    'Die Grundübung für Oberschenkel und Gesäß.',
    'Rumpf anspannen, Hüfte und Knie zugleich beugen, über den ganzen Fuß hochdrücken.',
  ],
  [
    'deadlift',
    'Kräftigt die gesamte hintere Kette.',
    'Stange über dem Mittelfuß, Rücken gerade, dicht am Bein entlang aufrichten.',
  ],
  [
    'bench',
    'Drückübung für Brust, Schultern und Trizeps.',
    'Schulterblätter zusammenziehen und die Stange kontrolliert zur Brust senken.',
  ],
  ['press', 'Vom Schlüsselbein bis zu gestreckten Armen drücken, Rippen unten.'],
  ['row', 'Vorbeugen und die Stange zu den unteren Rippen ziehen.'],
  ['pullup', 'Aus dem vollen Hang, bis das Kinn über der Stange ist.'],
  ['lunge', 'Lange Schritte mit einer Kurzhantel in jeder Hand.'],
  ['legCurl', 'Die Fersen heranziehen, die Hüfte bleibt auf dem Polster.'],
  ['pulldown', 'Die Stange zum Schlüsselbein ziehen, Ellbogen nach unten.'],
  ['cableFly', 'Die Griffe in weitem Bogen zusammenführen.'],
  ['facePull', 'Das Seil zur Stirn ziehen und die Hände nach außen drehen.'],
  ['plank', 'Vom Kopf bis zu den Fersen eine Linie halten.'],
  ['calfRaise', 'Aus tiefer Dehnung bis auf die Zehenspitzen.'],
  ['curl', 'Ellbogen am Körper, die Handflächen drehen nach oben.'],
  ['pushdown', 'Die Arme strecken, ohne die Ellbogen zu bewegen.'],
  ['hipThrust', 'Schultern auf der Bank. Die Hüfte hochdrücken und kurz halten.'],
];

/** What surrounds the exercises of the library. */
export function fill(context: DataContext): void {
  const { seed, add } = context;
  // One stamp serves for all rows that this function adds itself; the helpers use a later one.
  const at = seed.instant(-400);
  for (const [name, category, ...usedBy] of EQUIPMENT) {
    // Worked out once and used twice, by the equipment row and by every link to it below.
    const equipment_id = seed.id('equipment', name);
    add('equipment', { id: equipment_id, company_id: null, name, category }, at);
    for (const key of usedBy) {
      add(
        'exercise_equipment',
        {
          id: seed.id('exercise-equipment', key, name),
          exercise_id: exerciseId(seed, key),
          equipment_id,
          company_id: null,
        },
        at,
      );
    }
  }
  // Entries without instructions store null, so the column is present in each row. An exercise
  // that is not listed gets no translation here.
  for (const [key, description, instructions = null] of GERMAN_TEXTS) {
    // The id is made from the exercise alone, which is enough for one language; a second one would
    // need its code in the id to stay distinct.
    const row = {
      id: seed.id('translation', key),
      exercise_id: exerciseId(seed, key),
      language_code: 'de',
      name: EXERCISES[key].de,
      description,
      instructions,
    };
    add('exercise_translations', row, at);
  }
  addOwnExercises(context);
  addPictures(context);
}

/** Shaped like the shared exercise that it is derived from. */
function derivedFrom(key: ExerciseKey) {
  // The library keeps muscles as an object from id to intensity, while the table wants a list of
  // records with both as fields.
  const { movement, gear, muscles } = EXERCISES[key];
  const j_muscle_engagements = Object.entries(muscles).map(([muscle_id, intensity]) => ({
    muscle_id,
    intensity,
  }));
  // Holds no id, name or owner, so callers can spread it after their own columns without losing
  // any. Being not retired, the rows also stay among the candidates for alternatives.
  return {
    modality: 'strength',
    movement_pattern: movement,
    equipment_classes: [gear],
    j_muscle_engagements,
    is_template: false,
    is_retired: false,
  };
}

/** A machine's variant and an exercise of the company, and a private one for each trainer. */
function addOwnExercises({ seed, add, people }: DataContext): void {
  const at = seed.instant(-120);
  const brand_id = seed.id('brand', 'Elbstahl');
  // Kept in a constant because the exercise, its link to the brand and the id of that link all
  // need it.
  const variantId = seed.id('exercise', 'leg-curl-variant');
  add('brands', { id: brand_id, name: 'Elbstahl' }, at);
  // The variant points to its shared exercise through source_template_id and also copies its
  // movement, gear and muscles, so it can be read without the template.
  add(
    'exercises',
    {
      id: variantId,
      name: 'Elbstahl 420 Leg curl (LC-2)',
      description: 'The seated model. Line the knee up with the pivot.',
      source_template_id: exerciseId(seed, 'legCurl'),
      ...derivedFrom('legCurl'),
    },
    at,
  );
  add(
    'exercise_brands',
    { id: seed.id('exercise-brand', variantId), exercise_id: variantId, brand_id },
    at,
  );

  const description = 'Hüfte nach hinten schieben, die Stange bleibt dicht am Bein.';
  add(
    'exercises',
    {
      id: seed.id('exercise', 'romanian'),
      name: 'Rumänisches Kreuzheben',
      description,
      ...derivedFrom('deadlift'),
    },
    at,
  );

  // The number of texts decides how many trainers get an exercise of their own.
  const texts = [
    { name: 'Kniebeuge mit Pause', description: 'Unten zwei Sekunden unter Spannung halten.' },
    { name: 'Kniebeuge auf die Box', description: 'Kurz absetzen und ohne Schwung aufstehen.' },
  ];
  // Cutting the list to the length of the texts gives every trainer taken a text: the first two
  // get one each, further ones none, and a shorter list simply adds fewer rows. The trainer's id
  // is part of the exercise id, which keeps the rows apart.
  for (const [index, { id: user_id }] of people.trainers.slice(0, texts.length).entries()) {
    add(
      'exercises',
      {
        id: seed.id('exercise', 'own', user_id),
        ...texts[index],
        user_id,
        created_by: user_id,
        ...derivedFrom('squat'),
      },
      at,
    );
  }
}

/**
 * Each picture needs two things under one media id: a row that ties it to its exercise, and the
 * file itself.
 */
function addPictures({ seed, add, addFile, people }: DataContext): void {
  const drawn = ['bench', 'deadlift', 'press', 'row', 'pullup', 'lunge', 'plank'] as const;
  // The squat has two pictures: depth 1 comes first with sort_order 0, then depth 0 with
  // sort_order 1. The others have a single one at 0.
  const pictures = [
    ...[1, 0].map((depth, sort_order) => ({
      key: 'squat' as const,
      sort_order,
      // Wrapped in a function, so that listing the pictures draws nothing yet.
      draw: () => squat(depth),
    })),
    ...drawn.map((key) => ({
      key,
      sort_order: 0,
      draw: () => exerciseFigure(EXERCISES[key].movement),
    })),
  ];
  for (const { key, sort_order, draw } of pictures) {
    const entity_id = exerciseId(seed, key);
    // The position is part of the id; without it the two squat pictures would share one.
    const media_id = seed.id('exercise-picture', key, sort_order);
    add(
      'entity_media',
      {
        id: seed.id('entity-media', media_id),
        entity_id,
        entity_type: 'exercise',
        media_id,
        sort_order,
      },
      seed.instant(-120),
    );
    addFile({
      id: media_id,
      ownerId: people.owner.id,
      name: `${key}.jpg`,
      type: 'image/jpeg',
      // Drawing and encoding happen when the bytes are asked for, not while this list is gone
      // through.
      bytes: () => jpegOf(draw()),
    });
  }
}
