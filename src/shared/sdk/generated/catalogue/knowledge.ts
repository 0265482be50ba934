import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** The course library and how far clients have come in it. */
export const knowledge = {
  kb_categories: { access: access.coaching, silos: ['staff'] },
  kb_courses: {
    access: access.coaching,
    silos: ['staff'],
    embeds: { modules: ['kb_modules', 'course_id'] },
  },
  // Modules arrive inside their courses; they have no pull of their own.
  kb_modules: { access: access.coaching, fullMirror: false },
  kb_lessons: { access: access.coaching, silos: ['staff'] },
  kb_progress: { access: access.recorded, scope: { client: 'user_id' }, silos: ['staff'] },
  kb_assignments: { access: access.coaching, scope: { client: 'assigned_to' }, silos: ['staff'] },
} as const satisfies Record<string, TableDefinition>;
