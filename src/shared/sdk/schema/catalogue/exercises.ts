import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** The exercise library and the equipment that it refers to. */
export const exercises = {
  exercises: {
    columns: {
      uuid: 'user_id company_id source_template_id created_by',
      text: `name description instructions difficulty movement_pattern modality
        primary_muscle_group secondary_muscle_group equipment needs_spotter`,
      boolean: 'is_foundational is_template is_retired is_unilateral tracks_sides',
      json: `tags categories equipment_classes j_muscle_engagements j_name_i18n j_aliases
        j_media_refs j_metrics_schema j_default_prescription j_coaching_cues`,
    },
    documents: `tags categories equipment_classes j_muscle_engagements j_name_i18n j_aliases
      j_media_refs j_metrics_schema j_default_prescription j_coaching_cues`,
    texts: 'name description instructions',
    access: access.recorded,
    silos: ['staff'],
  },
  exercise_translations: {
    columns: { uuid: 'exercise_id', text: 'language_code name description instructions' },
    access: access.coaching,
  },
  exercise_alternatives: {
    columns: { uuid: 'exercise_id alternative_exercise_id company_id', number: 'times_used' },
    access: access.coaching,
    references: { alternative_exercise_id: 'exercises' },
  },
  muscles: { access: access.computed, silos: ['staff'] },
  equipment: {
    columns: { uuid: 'company_id user_id', text: 'name category description image_url' },
    access: access.coaching,
    silos: ['staff'],
  },
  equipment_variants: {
    columns: {
      uuid: 'equipment_id brand_id company_id user_id created_by',
      text: 'name brand load_display_unit',
      boolean: 'is_global is_placeholder is_retired',
    },
    access: access.coaching,
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  exercise_equipment: {
    columns: { uuid: 'exercise_id equipment_id company_id' },
    access: access.coaching,
  },
  brands: { columns: { uuid: 'company_id', text: 'name logo_url' }, access: access.coaching },
  exercise_brands: {
    columns: { uuid: 'exercise_id brand_id company_id' },
    access: access.coaching,
  },
  entity_media: {
    columns: {
      uuid: 'entity_id media_id company_id created_by',
      text: 'entity_type media_role',
      number: 'sort_order',
    },
    access: access.recorded,
    indexes: ['entity_id sort_order'],
  },
  media_items: { access: access.recorded },
  company_exercise_library: { access: access.staff },
} as const satisfies Record<string, TableDefinition>;
