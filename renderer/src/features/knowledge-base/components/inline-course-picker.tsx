/*
 * Lets the user assign courses to one client, one category at a time. The chips come from the
 * category read, plus one for courses without a category, and the pressed chip decides which of
 * the two course reads is shown. Courses whose ids the parent excludes are filtered out, and
 * Candidates draws the rest with a button each. A click goes through the shared assigner, whose
 * busy state disables the buttons of the whole list.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { useCourseAssigner } from '../hooks/use-course-assigner';
import { useKbLanguage } from '../hooks/use-kb-language';
import {
  useKBCategories,
  useKBCoursesByCategory,
  useKBCoursesWithoutCategory,
} from '../hooks/use-knowledge-base';
import { type KBCourseRow, kbDescription, kbTitle } from '../lib/kb-rows';
import { CoursePickerFrame } from './course-picker-frame';

interface InlineCoursePickerProps {
  clientUserId: string;
  /**
   * The picker keeps no record of what it assigned. A course leaves the list once the parent
   * passes its id here, so the parent has to derive this from current assignments.
   */
  excludeCourseIds: readonly string[];
  onClose: () => void;
}

export function InlineCoursePicker({
  clientUserId,
  excludeCourseIds,
  onClose,
}: InlineCoursePickerProps) {
  const { t } = useTranslation();
  const lang = useKbLanguage();
  /** Null stands for the courses whose category was deleted. */
  const [categoryId, setCategoryId] = useState<string | null>();
  const categories = useKBCategories();
  // Hooks must run on every render, so this one also gets undefined (no chip pressed) and null
  // (the chip for no category). Its result is shown for a string id alone.
  const filed = useKBCoursesByCategory(categoryId);
  const unfiled = useKBCoursesWithoutCategory();
  // The extra chip exists only if there are courses without a category: two categories and three
  // such courses give three chips, two categories and none give two. Its null id has to stay
  // distinct from undefined, which is what a second click on the pressed chip sets.
  const chips = [
    ...(categories.data ?? []).map((row) => ({ id: row.id, title: kbTitle(row, lang) })),
    ...(unfiled.data?.length ? [{ id: null, title: t('kb.noCategory') }] : []),
  ];
  const assigner = useCourseAssigner();
  return (
    <CoursePickerFrame heading={t('kb.assignments.pickerHeading')} onClose={onClose}>
      <ReadView read={categories}>
        {() => (
          <FilterChips>
            {chips.map(({ id, title }) => (
              <FilterChip
                key={id}
                pressed={id === categoryId}
                onClick={() => setCategoryId(id === categoryId ? undefined : id)}
              >
                {title}
              </FilterChip>
            ))}
          </FilterChips>
        )}
      </ReadView>
      {chips.length === 0 && <EmptyNote>{t('kb.empty.noCourses')}</EmptyNote>}
      {categoryId === undefined ? (
        chips.length > 0 && (
          <p className="text-foreground-muted">{t('kb.assignments.pickCategory')}</p>
        )
      ) : (
        <ReadView read={categoryId === null ? unfiled : filed}>
          {(courses) => (
            <Candidates
              courses={courses.filter(({ id }) => !excludeCourseIds.includes(id))}
              isBusy={assigner.isBusy}
              onAssign={(course) =>
                assigner.toClient(course.id, kbTitle(course, lang), clientUserId)
              }
            />
          )}
        </ReadView>
      )}
    </CoursePickerFrame>
  );
}

interface CandidatesProps {
  courses: readonly KBCourseRow[];
  isBusy: boolean;
  onAssign: (course: KBCourseRow) => void;
}

/**
 * Gets the list after the exclusion, so an empty one means that nothing here is left to assign.
 */
function Candidates({ courses, isBusy, onAssign }: CandidatesProps) {
  const { t } = useTranslation();
  const lang = useKbLanguage();
  if (courses.length === 0) {
    return <EmptyNote>{t('kb.assignments.allAssigned')}</EmptyNote>;
  }
  // A course that isn't public can still be assigned; its row just says so.
  return courses.map((course) => (
    <div key={course.id} className="flex items-center gap-3">
      <div className="min-w-0 flex-1">
        <p className="truncate font-medium">{kbTitle(course, lang)}</p>
        <p className="truncate text-2xs text-foreground-muted">{kbDescription(course, lang)}</p>
        {!course.is_public && (
          <p className="text-2xs text-foreground-muted">{t('kb.notPublished')}</p>
        )}
      </div>
      <Button variant="secondary" size="sm" disabled={isBusy} onClick={() => onAssign(course)}>
        {t('kb.assignments.assign')}
      </Button>
    </div>
  ));
}
