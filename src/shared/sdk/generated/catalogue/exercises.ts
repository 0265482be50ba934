import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** The exercise library and the equipment that it speaks of. */
export const exercises = {
  exercises: { access: access.recorded, silos: ['staff'] },
  exercise_translations: { access: access.coaching },
  exercise_alternatives: { access: access.coaching },
  muscles: { access: access.computed, silos: ['staff'] },
  equipment: { access: access.coaching, silos: ['staff'] },
  equipment_variants: {
    access: access.coaching,
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  exercise_equipment: { access: access.coaching },
  brands: { access: access.coaching },
  exercise_brands: { access: access.coaching },
  entity_media: { access: access.recorded },
  media_items: { access: access.recorded },
  company_exercise_library: { access: access.staff },
} as const satisfies Record<string, TableDefinition>;
