/*
 * Shows categories, courses and the content of one course side by side, each column depending on
 * the choice made to its left. Only ids are kept as state; the rows are looked up again on each
 * render, so the view follows changes and deletions. A new choice passes through the draft
 * navigation and takes effect once no unsaved form is in its way. Courses without an existing
 * category get an entry of their own below the categories.
 */
import { type ReactNode, useContext, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, EmptyState, PageHeader } from '@/components/ui';
import { useEntityWrites } from '@/hooks/use-entity';
import { useRowsInUse } from '@/hooks/use-rows-in-use';
import { cn } from '@/lib/cn';
import { CourseContent } from '../components/course-content';
import { CoursesList } from '../components/courses-list';
import { InlineCategoryForm } from '../components/inline-forms';
import { KBDraftGuard } from '../components/kb-draft-guard';
import { KBList } from '../components/kb-list';
import { SelectableRow } from '../components/selectable-row';
import { useKBDeadLetterToasts } from '../hooks/use-kb-dead-letter-toasts';
import { useKbLanguage } from '../hooks/use-kb-language';
import {
  useKBCategories,
  useKBCoursesByCategory,
  useKBCoursesWithoutCategory,
} from '../hooks/use-knowledge-base';
import {
  COURSE_DRAFTS,
  KBDraftNavigationContext,
  KBHeldScopesContext,
  liesIn,
  requestKBContext,
} from '../lib/kb-draft-navigation';
import { kbDescription, kbTitle } from '../lib/kb-rows';

/**
 * Stands in for a category id when the extra entry is chosen. It has to be defined and must match
 * no real category, as that combination is what brings up the courses without one.
 */
const NO_CATEGORY = 'none';

/**
 * `Columns` is a component of its own because it reads the draft contexts. Read here, they would
 * come from above `KBDraftGuard` and not from within it.
 */
export function KBBrowserPage() {
  const { t } = useTranslation();
  useKBDeadLetterToasts();
  return (
    <div className="flex h-full flex-col">
      <PageHeader
        variant="compact"
        className="px-6"
        title={t('nav.knowledgeBase')}
        subtitle={t('kb.subtitle')}
      />
      <KBDraftGuard>
        <Columns />
      </KBDraftGuard>
    </div>
  );
}

function Columns() {
  const { t } = useTranslation();
  const lang = useKbLanguage();
  const navigation = useContext(KBDraftNavigationContext);
  // Both ids live in one object, so choosing another category drops the chosen course in the same
  // update.
  const [chosen, choose] = useState<{ categoryId?: string; courseId?: string }>({});
  const categories = useKBCategories();
  const writes = useEntityWrites('kbCategories');
  // Becomes undefined when the chosen category is deleted, although its id stays in `chosen`. The
  // lines below rely on that difference.
  const category = categories.data?.find(({ id }) => id === chosen.categoryId);
  // Without a category there is no id to filter by, and the query stays off.
  const filed = useKBCoursesByCategory(category?.id);
  const unfiled = useKBCoursesWithoutCategory();
  // Also false while the courses are loading, so the extra entry appears only when there is
  // something in it.
  const hasUnfiled = Boolean(unfiled.data?.length);
  // The courses of a category that is deleted while it is open stay in view, under their new entry.
  const showsUnfiled = !category && chosen.categoryId !== undefined && hasUnfiled;
  // The whole query is passed on, not just its rows, so the list can show the state of the read as
  // well.
  const courses = showsUnfiled ? unfiled : filed;
  // True while something is typed in a module or lesson form, whichever parent it belongs to.
  const isWriting = useContext(KBHeldScopesContext).some((scope) => liesIn(COURSE_DRAFTS, scope));
  // Marks the chosen course as in use only while someone is writing in it, so that a deletion
  // elsewhere doesn't take the open form away. Without input nothing is marked, and a deleted
  // course may leave the view.
  const course = useRowsInUse(
    courses.data ?? [],
    ({ id }) => isWriting && id === chosen.courseId,
  ).find(({ id }) => id === chosen.courseId);

  // Choosing the open category again does nothing; otherwise it would clear the chosen course. A
  // real change removes the course list and the content, so drafts on all three levels are asked
  // about, while a category form may stay open.
  const selectCategory = (categoryId: string) =>
    categoryId !== chosen.categoryId &&
    requestKBContext(navigation, ['courses', ...COURSE_DRAFTS], () => choose({ categoryId }));
  // The course list stays in place here, so a draft of a course isn't in the way. Only module and
  // lesson forms belong to the content that is replaced.
  const selectCourse = (courseId: string) =>
    courseId !== chosen.courseId &&
    requestKBContext(navigation, COURSE_DRAFTS, () => choose({ ...chosen, courseId }));

  // The course list is keyed by the chosen id and not by the category found. It starts afresh for
  // another category, but survives when the open one is deleted and its courses move to the extra
  // entry. The content is keyed by course, so no form state carries over to the next one. New
  // categories are created with `is_public` false, which is set after the spread and therefore
  // wins over the form's fields.
  return (
    <div className="flex min-h-0 flex-1 divide-x divide-hairline overflow-x-auto">
      <Column title={t('kb.categories')} className="w-72">
        <KBList
          level="categories"
          query={categories}
          Form={InlineCategoryForm}
          writes={{ ...writes, create: (row) => writes.create({ ...row, is_public: false }) }}
          empty={
            <EmptyState
              title={t('kb.empty.noCategories')}
              description={t('kb.empty.noCategoriesBody')}
            />
          }
          renderRow={(row, controls) => (
            <SelectableRow
              icon="folder"
              title={kbTitle(row, lang)}
              description={kbDescription(row, lang)}
              isSelected={row === category}
              onSelect={() => selectCategory(row.id)}
            >
              {row.is_public && <Badge variant="success">{t('kb.public')}</Badge>}
              {controls}
            </SelectableRow>
          )}
        />
        {hasUnfiled && (
          <SelectableRow
            icon="folder-open"
            title={t('kb.noCategory')}
            isSelected={showsUnfiled}
            onSelect={() => selectCategory(NO_CATEGORY)}
          />
        )}
      </Column>
      <Column title={t('kb.courses')} className="w-76">
        {category || showsUnfiled ? (
          <CoursesList
            key={chosen.categoryId}
            categoryId={category?.id}
            courses={courses}
            selectedCourseId={course?.id}
            onSelectCourse={selectCourse}
          />
        ) : (
          <p className="text-foreground-muted">{t('kb.assignments.pickCategory')}</p>
        )}
      </Column>
      <Column title={course ? kbTitle(course, lang) : t('kb.content')} className="min-w-96 flex-1">
        {course ? (
          <CourseContent key={course.id} courseId={course.id} />
        ) : (
          <p className="text-foreground-muted">{t('kb.empty.pickCourse')}</p>
        )}
      </Column>
    </div>
  );
}

/**
 * Each column scrolls by itself, and `shrink-0` keeps its width in a narrow window, where the row
 * scrolls sideways instead.
 */
const Column = ({
  title,
  className,
  children,
}: {
  /**
   * Used twice, as the visible heading and as the accessible name of the section; a long one is
   * cut off only in the heading.
   */
  title: string;
  /**
   * Carries the width, such as `w-72`, which differs from column to column.
   */
  className: string;
  children: ReactNode;
}) => (
  <section aria-label={title} className={cn('shrink-0 overflow-y-auto px-6 py-4', className)}>
    <div className="flex max-w-160 flex-col gap-2">
      <h2 className="truncate font-semibold text-foreground-muted">{title}</h2>
      {children}
    </div>
  </section>
);
