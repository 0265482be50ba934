/*
 * Works out a client's lesson totals, percentage and latest completion for each course, from the
 * local mirror alone. Assignments lead to courses, courses to modules and modules to lessons, each
 * query narrowed by the ids that the one before it found. The client's completions are read
 * separately and joined to the lessons in memory.
 */
import type { ClientCourseProgress } from '@shared/bridge/members/courses';
import { groupBy } from '@shared/core/group-by';
import { isText } from '@shared/core/guards';
import type { MirrorReader } from '../persistence/reader/mirror-reader';

/**
 * How far a client has come in each assigned course. Repeated completions, and those of deleted
 * lessons, don't count. Computed here, so that no lesson's text has to cross the bridge for it.
 */
export function clientCourseProgress(
  reader: MirrorReader,
  clientId: string,
): ClientCourseProgress[] {
  const assignments = reader.columns('kb_assignments', ['course_id'], {
    where: { assigned_to: clientId },
  });
  // A course that was assigned twice is listed once.
  const assigned = new Set(assignments.map(({ course_id }) => course_id).filter(isText));
  const courses = reader.columns('kb_courses', ['id'], { where: { id: { in: [...assigned] } } });
  // Everything below starts from the courses found, not from those assigned, so a deleted course
  // drops out here.
  const courseIds = courses.map(({ id }) => String(id));
  const modules = reader.columns('kb_modules', ['id', 'course_id'], {
    where: { course_id: { in: courseIds } },
  });
  const courseOf = new Map(modules.map(({ id, course_id }) => [String(id), course_id]));
  const lessons = reader.columns('kb_lessons', ['id', 'module_id'], {
    where: { module_id: { in: [...courseOf.keys()] } },
  });
  const progress = reader.columns('kb_progress', ['lesson_id', 'completed_at'], {
    where: { user_id: clientId },
  });

  // A lesson knows only its module, so its course is looked up through the module.
  const lessonsOf = groupBy(lessons, ({ module_id }) => courseOf.get(String(module_id)));
  const completionsOf = groupBy(progress, ({ lesson_id }) => lesson_id);
  return courseIds.map((courseId) => {
    const all = lessonsOf.get(courseId) ?? [];
    // One element for each completed lesson, holding all its completions. A lesson completed twice
    // adds one to the count but two to the times.
    const completed = all
      .map(({ id }) => completionsOf.get(id))
      .filter((rows) => rows !== undefined);
    const times = completed
      .flat()
      .map(({ completed_at }) => completed_at)
      .filter(isText);
    // A course without lessons gets 0 percent, where the division would give NaN. The times are
    // ISO text, whose alphabetical order is that of time.
    return {
      courseId,
      totalLessons: all.length,
      completedLessons: completed.length,
      percent: all.length > 0 ? Math.round((completed.length * 100) / all.length) : 0,
      lastCompletedAt: times.sort().at(-1) ?? null,
    };
  });
}
