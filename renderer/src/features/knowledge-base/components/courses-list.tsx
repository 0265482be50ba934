/*
 * Lists courses with the means to add, edit and select them, and lets the owner publish or
 * unpublish each one from its badge. The rows and the selection come from the parent, while the
 * writes are made here. KBList runs the list and its form, and each row holds a Publication with a
 * write and failure handling of its own.
 */
import { useTranslation } from 'react-i18next';
import type { ReadViewProps } from '@/components/read-view';
import { Badge, EmptyState } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { useEntityWrites } from '@/hooks/use-entity';
import { showSuccessToast } from '@/lib/feedback';
import { useAuthStore } from '@/stores/auth-store';
import { useKbLanguage } from '../hooks/use-kb-language';
import { COURSE_DRAFTS } from '../lib/kb-draft-navigation';
import { showKBFailure } from '../lib/kb-failure-toast';
import { type KBCourseRow, kbDescription, kbTitle } from '../lib/kb-rows';
import { InlineCourseForm } from './inline-forms';
import { KBList } from './kb-list';
import { PrivateBadge } from './private-badge';
import { SelectableRow } from './selectable-row';

/**
 * A new course starts private, whatever its form says, because these fields are spread after the
 * row's.
 */
const NEW_COURSE = { is_public: false, is_course: true, require_linear_progress: false };

interface CoursesListProps {
  /** Absent for the courses whose category was deleted. */
  categoryId: string | undefined;
  /**
   * The whole read in the shape that ReadView takes, not just its rows.
   */
  courses: ReadViewProps<readonly KBCourseRow[]>['read'];
  selectedCourseId: string | undefined;
  onSelectCourse: (id: string) => void;
}

export function CoursesList({
  categoryId,
  courses,
  selectedCourseId,
  onSelectCourse,
}: CoursesListProps) {
  const { t } = useTranslation();
  const lang = useKbLanguage();
  const writes = useEntityWrites('kbCourses');
  // Just the selected course names scopes for drafts; the others answer with an empty list.
  return (
    <KBList
      level="courses"
      parentId={categoryId}
      query={courses}
      Form={InlineCourseForm}
      writes={{
        ...writes,
        // A missing category is written as an explicit null, which files the course among those
        // without one.
        create: (row) => writes.create({ ...row, ...NEW_COURSE, category_id: categoryId ?? null }),
      }}
      empty={
        <EmptyState title={t('kb.empty.noCourses')} description={t('kb.empty.noCoursesBody')} />
      }
      scopesIn={({ id }) => (id === selectedCourseId ? COURSE_DRAFTS : [])}
      renderRow={(course, controls) => (
        <SelectableRow
          icon="book"
          title={kbTitle(course, lang)}
          description={kbDescription(course, lang)}
          isSelected={course.id === selectedCourseId}
          onSelect={() => onSelectCourse(course.id)}
        >
          <Publication course={course} />
          {controls}
        </SelectableRow>
      )}
    />
  );
}

/** The server accepts a change from the owner only, so nobody else can press it. */
function Publication({ course: { id, is_public } }: { course: KBCourseRow }) {
  const { t } = useTranslation();
  const isOwner = useAuthStore(({ role }) => role === 'owner');
  const { update } = useEntityWrites('kbCourses');
  const { run } = useAction(showKBFailure);
  const badge = (
    <Badge variant={is_public ? 'success' : 'secondary'}>
      {t(is_public ? 'kb.public' : 'kb.private')}
    </Badge>
  );
  // This return has to stay below the hooks, which must run in the same order for each role.
  // Anyone but the owner gets a plain badge with nothing to press.
  if (!isOwner) return is_public ? badge : <PrivateBadge />;

  // The word is also part of the text keys: publish leads to kb.toast.published and
  // kb.aria.publishCourse, so a new action needs texts under each of these names.
  const action = is_public ? 'unpublish' : 'publish';
  // The toast waits for the update, so a write that fails never announces success; its error is
  // left to run.
  async function toggle(): Promise<void> {
    await update(id, { is_public: !is_public });
    showSuccessToast(t(`kb.toast.${action}ed`));
  }
  return (
    <button
      type="button"
      className="relative flex rounded-full"
      aria-label={t(`kb.aria.${action}Course`)}
      title={t(`kb.publishToggle.${action}`)}
      onClick={() => run(toggle)}
    >
      {badge}
    </button>
  );
}
