/*
 * Reads and writes the course tables for the screens. The list hooks share one paged query that
 * collects all pages; two further hooks join such lists in memory, because what they look for is
 * the absence or presence of a row in another table. A joined list stays undefined until both
 * sides have loaded, so that a half-loaded state doesn't pass for an empty result. Assignments are
 * created and deleted with the general error message turned off.
 */
import type { ClientCourseProgress } from '@shared/bridge/members/courses';
import type { PageFilter, PageQuery } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import { useMemo } from 'react';
import { useEntityCreate, useEntityDelete, useEntityPageAdvanced } from '@/hooks/use-entity';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { joinedRead } from '@/lib/query/read-state';

/**
 * Callers may pass an id they don't have yet; the hooks built on `equals` then wait instead of
 * failing.
 */
type Id = string | null | undefined;
type Order = Pick<PageQuery, 'orderBy' | 'orderDir'>;

const IN_ORDER: Order = { orderBy: 'sort_order', orderDir: 'ASC' };
const LAST_CHANGED: Order = { orderBy: 'updated_at', orderDir: 'DESC' };
/** The callers word their failures themselves. */
const SILENT = { meta: { silent: true } };

/** Every matching row. Without `filters` nothing is queried. */
const useRows = <E extends EntityName>(
  entity: E,
  filters: PageFilter[] | undefined,
  order: Order,
) =>
  useEntityPageAdvanced(
    entity,
    { ...order, filters: filters ?? [whereEquals('id', null)], offset: 0, limit: 500 },
    { allPages: true, enabled: filters !== undefined, select: itemsOf },
  );

/**
 * Defined once outside the hook, so each render passes the same function as `select`.
 */
const itemsOf = <Row>({ items }: { readonly items: readonly Row[] }) => items;
/**
 * Without an id it returns undefined, which `useRows` takes as "don't query". For example,
 * `equals('course_id', null)` switches the query off, whereas an empty filter list would fetch the
 * whole table.
 */
const equals = (field: string, id: Id) => (id ? [whereEquals(field, id)] : undefined);

/**
 * The empty list means no restriction. Leaving it undefined would disable the query.
 */
export const useKBCategories = () => useRows('kbCategories', [], IN_ORDER);
export const useKBCourses = () => useRows('kbCourses', [], IN_ORDER);
export const useKBCoursesByCategory = (id: Id) =>
  useRows('kbCourses', equals('category_id', id), IN_ORDER);
export const useKBModulesByCourse = (id: Id) =>
  useRows('kbModules', equals('course_id', id), IN_ORDER);
export const useKBLessonsByModule = (id: Id) =>
  useRows('kbLessons', equals('module_id', id), IN_ORDER);
/**
 * Newest change first, as assignments are not put in order by hand.
 */
export const useKBAssignmentsForCourse = (id: Id) =>
  useRows('kbAssignments', equals('course_id', id), LAST_CHANGED);

/** Deleting a category keeps its courses, which may still be published and assigned. */
export function useKBCoursesWithoutCategory() {
  const categories = useKBCategories();
  const courses = useKBCourses();
  const data = useMemo(() => {
    // Without this check each course would seem to lack a category while the categories load.
    if (!categories.data) return undefined;
    const ids = new Set(categories.data.map(({ id }) => id));
    // Compares with the categories that exist instead of looking for a null id, so a course that
    // still points to a deleted category is found too.
    return courses.data?.filter(({ category_id }) => !ids.has(category_id ?? ''));
  }, [categories.data, courses.data]);
  // Joins the state of both reads, since the list depends on each of them.
  return joinedRead([categories, courses], data);
}

/** An assignment outlives its course; only those of live courses are returned, each with it. */
export function useKBAssignmentsForClient(clientUserId: Id) {
  const assignments = useRows('kbAssignments', equals('assigned_to', clientUserId), LAST_CHANGED);
  // All courses: a query by the assigned ids would empty the list with every new assignment.
  const courses = useKBCourses();
  const data = useMemo(() => {
    // Returning an empty list here would look like a client without courses.
    if (!courses.data) return undefined;
    // Indexed by id, so that each assignment finds its course without a search through the list.
    const byId = new Map(courses.data.map((course) => [course.id, course]));
    return assignments.data?.flatMap((assignment) => {
      const course = byId.get(assignment.course_id ?? '');
      // `flatMap` drops an assignment whose course is gone, because an empty array adds nothing.
      // The others get their row under `course`.
      return course ? { ...assignment, course } : [];
    });
  }, [assignments.data, courses.data]);
  return joinedRead([assignments, courses], data);
}

/**
 * Should a course appear twice, the later entry wins.
 */
const byCourse = (entries: readonly ClientCourseProgress[]) =>
  new Map(entries.map((entry) => [entry.courseId, entry]));

/**
 * Hands out the data alone: undefined can mean that it is still loading or that the read failed.
 */
export const useClientCourseProgress = (clientUserId: string) =>
  useIpcQuery(
    queryKeys.clients.courseProgress(clientUserId),
    () => ipc.clients.getCourseProgress(clientUserId),
    { select: byCourse },
  ).data;

export const useAssignKBCourse = () => useEntityCreate('kbAssignments', SILENT);
export const useUnassignKBCourse = () => useEntityDelete('kbAssignments', SILENT);
