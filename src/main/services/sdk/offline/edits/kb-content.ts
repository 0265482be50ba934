/*
 * Each rule finds the stored rows directly beneath the deleted one: a course yields its modules,
 * but not their lessons.
 */
import { rulesOf } from './edit-rules';

export const kbCourses = rulesOf<'kb_courses'>({
  deleted: ({ id: course_id }, { reader }) => ({
    table: 'kb_modules',
    rows: reader.rows('kb_modules', { where: { course_id } }),
  }),
});

export const kbModules = rulesOf<'kb_modules'>({
  deleted: ({ id: module_id }, { reader }) => ({
    table: 'kb_lessons',
    rows: reader.rows('kb_lessons', { where: { module_id } }),
  }),
});
