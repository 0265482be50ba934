/*
 * Works out how far a client has come in each assigned course, without reading anything itself.
 * Lessons are assigned to courses by way of their modules, and completions are grouped by lesson.
 * Each assignment then walks the lessons its course has now and looks for completions, which is
 * why leftover or duplicate progress rows can't raise the count.
 */
import { groupBy } from '@shared/core/group-by';
import type { KBAssignmentRow, KBLessonRow, KBModuleRow, KBProgressRow } from './kb-rows';

export interface ClientCourseProgress {
  readonly courseId: string;
  readonly assignmentId: string;
  readonly totalLessons: number;
  readonly completedLessons: number;
  /**
   * A whole number from 0 to 100, and 0 for a course without lessons. It is rounded, so 199 of 200
   * lessons already give 100; compare the two counts to know whether a course is finished.
   */
  readonly percent: number;
  /**
   * Null when no lesson is completed, or when none of the completions carries a time.
   */
  readonly lastCompletedAt: string | null;
}

/** By course. Completions of deleted lessons, and repeated ones, don't count. */
export function courseProgress(
  assignments: readonly Pick<KBAssignmentRow, 'id' | 'course_id'>[],
  modules: readonly Pick<KBModuleRow, 'id' | 'course_id'>[],
  lessons: readonly Pick<KBLessonRow, 'id' | 'module_id'>[],
  progress: readonly Pick<KBProgressRow, 'lesson_id' | 'completed_at'>[],
): ReadonlyMap<string, ClientCourseProgress> {
  // A lesson knows only its module, so this map supplies the missing step to the course.
  const courseOfModule = new Map(modules.map(({ id, course_id }) => [id, course_id]));
  const lessonsOf = groupBy(lessons, ({ module_id }) => courseOfModule.get(module_id ?? ''));
  const completionsOf = groupBy(progress, ({ lesson_id }) => lesson_id);
  return new Map(
    assignments.map(({ id: assignmentId, course_id }) => {
      const courseId = course_id ?? '';
      const all = lessonsOf.get(courseId) ?? [];
      // Yields one group of rows per completed lesson. With three lessons, one of them completed
      // twice, the length is 1 and the percentage 33.
      const completed = all
        .map(({ id }) => completionsOf.get(id))
        .filter((rows) => rows !== undefined);
      // Takes the times of all repeats and leaves out nulls. The sort further down compares them
      // as text, so the last is the latest only if they share one sortable format.
      const times = completed.flat().flatMap(({ completed_at }) => completed_at ?? []);
      const entry = {
        courseId,
        assignmentId,
        totalLessons: all.length,
        completedLessons: completed.length,
        percent: all.length > 0 ? Math.round((completed.length * 100) / all.length) : 0,
        lastCompletedAt: times.sort().at(-1) ?? null,
      };
      // The key is the course, so of two assignments to the same course the later one in the list
      // remains.
      return [courseId, entry];
    }),
  );
}
