import { buildMetricsSchema } from '@shared/training/metric-schema';
import { MUSCLE_MAP_VOCABULARY } from '@shared/training/muscle-regions';
import { roleForIntensity } from '@shared/training/muscle-roles';
import { muscleFullName } from '@shared/training/muscle-taxonomy';
import type { DataContext } from '../data/demo-data';
import { exerciseId } from '../data/exercises.data';
import { squat } from '../media/drawings';
import { exerciseFigure } from '../media/exercise-drawings';
import { jpegOf, squatClip } from '../media/rendering';
import { LIBRARY_EXERCISES } from './library-exercises';

const CATEGORY_OF: Readonly<Record<string, string>> = {
  core: 'stability',
  rotation: 'stability',
  jump: 'power',
  carry: 'conditioning',
  locomotion: 'conditioning',
};

const METRICS_OF: Readonly<Record<string, readonly string[]>> = {
  stability: ['duration', 'rest'],
  conditioning: ['weight', 'distance', 'rest'],
};

/** By the name of the equipment. */
const USED_BY: Readonly<Record<string, readonly string[]>> = {
  Langhantel: ['Front squat', 'Good morning', 'Landmine press', 'Shrug'],
  Kurzhanteln: ['Reverse lunge', 'Incline dumbbell press', 'Lateral raise', 'Hammer curl'],
  Kabelzug: ['External rotation', 'Seated cable row', 'Overhead triceps extension', 'Pallof press'],
  Klimmzugstange: ['Chin-up', 'Hanging leg raise'],
};

function engagementsOf(muscles: string) {
  const muscle_engagements = muscles.split(', ').flatMap((entry) => {
    const [part, percent] = entry.split(' ');
    const ids = MUSCLE_MAP_VOCABULARY.filter((id) => `${id}.`.includes(`.${part}.`));
    if (ids.length === 0) throw new Error(`No muscle is called ${part}`);
    const engagement_percentage = Number(percent);
    const role = roleForIntensity(engagement_percentage);
    return ids.map((muscle_id) => ({
      muscle_id,
      muscle_name: muscleFullName(muscle_id),
      role,
      engagement_percentage,
    }));
  });
  return { muscle_engagements };
}

/** Enough exercises to fill more than a page, one with a video, and the gym's machines. */
export function fill(context: DataContext): void {
  addCatalogue(context);
  addFilmedExercise(context);
  addMachines(context);
}

function addMedium(
  { seed, addFile, people }: DataContext,
  name: string,
  type: string,
  bytes: () => Promise<Uint8Array>,
): string {
  const id = seed.id('exercise-medium', name);
  const transcoded = type.startsWith('video/') && { transcodeMs: 0 };
  addFile({
    id,
    ownerId: people.owner.id,
    name,
    type,
    bytes,
    ...transcoded,
  });
  return id;
}

function addCatalogue(context: DataContext): void {
  const { seed, add } = context;
  const at = seed.instant(-400);
  for (const [en, de, pattern, gear, muscles, description, german] of LIBRARY_EXERCISES) {
    const id = seed.id('exercise', en);
    const category = CATEGORY_OF[pattern] ?? 'strength';
    const media_id = addMedium(context, `${en}.jpg`, 'image/jpeg', () =>
      jpegOf(exerciseFigure(pattern)),
    );
    const row = {
      id,
      company_id: null,
      name: en,
      description,
      categories: [category],
      movement_pattern: pattern,
      modality: 'strength',
      equipment_classes: [gear],
      is_template: true,
      is_retired: false,
      j_name_i18n: { de, en },
      j_muscle_engagements: engagementsOf(muscles),
      j_metrics_schema: buildMetricsSchema(METRICS_OF[category] ?? ['weight', 'reps', 'rest']),
      j_media_refs: [{ type: 'image', media_id, role: 'primary', sort_order: 0 }],
    };
    add('exercises', row, at);
    add(
      'exercise_translations',
      {
        id: seed.id('translation', en),
        exercise_id: id,
        language_code: 'de',
        name: de,
        description: german,
      },
      at,
    );
  }
  for (const [equipment, names] of Object.entries(USED_BY)) {
    const equipment_id = seed.id('equipment', equipment);
    for (const name of names) {
      add(
        'exercise_equipment',
        {
          id: seed.id('exercise-equipment', name),
          exercise_id: seed.id('exercise', name),
          equipment_id,
          company_id: null,
        },
        at,
      );
    }
  }
}

function addFilmedExercise(context: DataContext): void {
  const { seed, add } = context;
  const at = seed.instant(-60);
  const id = seed.id('exercise', 'tempo-squat');
  const media_id = addMedium(context, 'tempo-squat.webm', 'video/webm', squatClip);
  const thumbnail_url = addMedium(context, 'tempo-squat.jpg', 'image/jpeg', () => jpegOf(squat(0)));
  const row = {
    id,
    name: 'Tempo-Squat',
    description:
      'Drei Sekunden absenken, eine Sekunde halten. Für den Wiedereinstieg nach Knieschmerzen.',
    instructions: 'Laut mitzählen und unten die Spannung halten.',
    difficulty: 'beginner',
    categories: ['rehab'],
    movement_pattern: 'squat',
    modality: 'strength',
    equipment_classes: ['FREE_WEIGHTS'],
    is_retired: false,
    j_muscle_engagements: engagementsOf('quadriceps 80, gluteus_maximus 50'),
    j_metrics_schema: buildMetricsSchema(['weight', 'reps', 'tempo']),
    j_default_prescription: { sets: 3, reps: 6 },
    j_coaching_cues: { form_cues: ['Knie folgen den Zehen'], tempo: '3-1-1-0' },
    j_media_refs: [
      { type: 'video', media_id, thumbnail_url, role: 'primary', sort_order: 0 },
      { type: 'youtube', url: 'https://youtu.be/demo-squat0', role: 'gallery', sort_order: 1 },
    ],
  };
  add('exercises', row, at);
  add(
    'entity_media',
    {
      id: seed.id('entity-media', media_id),
      entity_type: 'exercise',
      entity_id: id,
      media_id,
      media_role: 'primary',
      sort_order: 0,
    },
    at,
  );
}

function addMachines(context: DataContext): void {
  const { seed, add, people } = context;
  const at = seed.instant(-300);
  const curler = seed.id('equipment', 'Beinbeuger');
  const image_url = addMedium(context, 'leg-curl.jpg', 'image/jpeg', () =>
    jpegOf(exerciseFigure('isolation')),
  );
  add(
    'equipment',
    { id: curler, company_id: null, name: 'Beinbeuger', category: 'SELECTORIZED', image_url },
    at,
  );
  add(
    'exercise_equipment',
    {
      id: seed.id('exercise-equipment', curler),
      exercise_id: exerciseId(seed, 'legCurl'),
      equipment_id: curler,
      company_id: null,
    },
    at,
  );
  add('brands', { id: seed.id('brand', 'Hallvard'), name: 'Hallvard' }, at);

  const machines = [
    ['Beinbeuger', 'LC-2', 'Elbstahl', 'catalogue'],
    ['Beinpresse', 'LP-45', 'Elbstahl', 'catalogue'],
    ['Beinpresse', 'Linear 300', 'Hallvard', 'company'],
    ['Kabelzug', 'Duo Tower', 'Hallvard', 'company'],
    ['Beinpresse', 'migrated-0417', null, 'company'],
  ] as const;
  for (const [equipment, name, brand, owner] of machines) {
    const row = {
      id: seed.id('machine', name),
      equipment_id: seed.id('equipment', equipment),
      name,
      brand_id: brand && seed.id('brand', brand),
      company_id: owner === 'company' ? people.companyId : null,
      is_global: owner === 'catalogue',
      is_placeholder: brand === null,
      is_retired: false,
    };
    add('equipment_variants', row, at);
  }
}
