import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** The course library and how far clients have come in it. */
export const knowledge = {
  kb_categories: {
    columns: {
      uuid: 'company_id created_by',
      text: 'title description',
      number: 'sort_order',
      boolean: 'is_public',
      json: 'j_title_i18n j_description_i18n',
    },
    texts: 'title description',
    computed: 'sort_order',
    access: access.coaching,
    indexes: ['sort_order'],
    silos: ['staff'],
  },
  kb_courses: {
    columns: {
      uuid: 'category_id company_id created_by',
      text: 'title description',
      number: 'sort_order',
      boolean: 'is_public is_course require_linear_progress',
      json: 'j_title_i18n j_description_i18n',
    },
    texts: 'title description',
    computed: 'sort_order',
    access: access.coaching,
    indexes: ['sort_order', 'category_id sort_order'],
    silos: ['staff'],
    references: { category_id: 'kb_categories' },
    embeds: { modules: ['kb_modules', 'course_id'] },
  },
  // Modules arrive inside their courses; they have no pull of their own.
  kb_modules: {
    columns: {
      uuid: 'course_id company_id created_by',
      text: 'title',
      number: 'sort_order',
      json: 'j_title_i18n',
    },
    texts: 'title',
    computed: 'sort_order',
    access: access.coaching,
    indexes: ['course_id sort_order'],
    partOf: 'course_id',
    fullMirror: false,
  },
  kb_lessons: {
    columns: {
      uuid: 'module_id company_id created_by',
      text: 'title content_markdown',
      number: 'sort_order',
      json: 'j_title_i18n j_content_i18n',
    },
    texts: 'title content_markdown',
    computed: 'sort_order',
    access: access.coaching,
    indexes: ['module_id sort_order'],
    partOf: 'module_id',
    silos: ['staff'],
  },
  kb_progress: {
    columns: { uuid: 'user_id lesson_id company_id', instant: 'completed_at' },
    access: access.recorded,
    scope: { client: 'user_id' },
    silos: ['staff'],
  },
  kb_assignments: {
    columns: {
      uuid: 'course_id assigned_to assigned_by company_id created_by',
      day: 'due_date',
    },
    access: access.coaching,
    indexes: ['assigned_to updated_at', 'course_id updated_at'],
    scope: { client: 'assigned_to' },
    silos: ['staff'],
  },
} as const satisfies Record<string, TableDefinition>;
