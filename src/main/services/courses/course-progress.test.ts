/*
 * Runs the progress computation against a mirror store filled by hand: one course with lessons,
 * one without and one deleted, all assigned to the same client.
 */
import { testId } from '@main/testing/test-id';
import { expect, it } from 'vitest';
import { MirrorReader } from '../persistence/reader/mirror-reader';
import { eachTestStore } from '../persistence/testing/each-test-store';
import { clientCourseProgress } from './course-progress';

const mirror = eachTestStore();
const [CLIENT, OTHER, COURSE, EMPTY, MODULE, DELETED] = [
  testId(91),
  testId(92),
  testId(93),
  testId(94),
  testId(95),
  testId(96),
];
/**
 * Takes one digit only: day(3) is 3 January.
 */
const day = (n: number) => `2026-01-0${n}T10:00:00.000Z`;

it("counts a lesson once, and neither another client's nor what was deleted", () => {
  const { store } = mirror;
  store.storeRows(
    'kb_assignments',
    [COURSE, EMPTY, DELETED].map((course_id, n) => ({
      id: testId(10 + n),
      course_id,
      assigned_to: CLIENT,
    })),
  );
  store.storeRows('kb_courses', [
    { id: COURSE },
    { id: EMPTY },
    { id: DELETED, deleted_at: day(1) },
  ]);
  store.storeRows('kb_modules', [{ id: MODULE, course_id: COURSE }]);
  // Lesson 4 is deleted, which leaves three to count.
  store.storeRows(
    'kb_lessons',
    [1, 2, 3, 4].map((n) => ({
      id: testId(n),
      module_id: MODULE,
      deleted_at: n === 4 ? day(9) : null,
    })),
  );
  // The client completes lesson 1 on days 1 and 2, lesson 2 on day 3 and the deleted lesson 4 on
  // day 4. Lesson 3 is completed by the other client.
  store.storeRows(
    'kb_progress',
    [1, 1, 2, 4, 3].map((lesson, n) => ({
      id: testId(20 + n),
      lesson_id: testId(lesson),
      user_id: lesson === 3 ? OTHER : CLIENT,
      completed_at: day(n + 1),
    })),
  );
  const reader = new MirrorReader(store);
  // Two of three lessons make 66.7, rounded to 67. Day 4 isn't the last completion, as its lesson
  // is gone.
  expect(clientCourseProgress(reader, CLIENT)).toMatchObject([
    {
      courseId: COURSE,
      completedLessons: 2,
      totalLessons: 3,
      percent: 67,
      lastCompletedAt: day(3),
    },
    { courseId: EMPTY, totalLessons: 0, percent: 0, lastCompletedAt: null },
  ]);
  // A completion without an assignment yields no course.
  expect(clientCourseProgress(reader, OTHER)).toEqual([]);
});
