/*
 * Offers two inline ways to assign courses: one client gets courses picked from a category, or a
 * group gets one course. Both draw themselves in the same frame and leave the write to
 * useCourseAssigner, whose busy state holds the buttons back. What is already assigned is taken
 * out first: in one case by the ids that the parent passes, in the other by comparing the group's
 * members with the holders of the course.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, ErrorState, Select } from '@/components/ui';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { GlyphButton } from '@/components/ui/glyph-button';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { useClientGroupMembers, useClientGroups } from '@/features/admin/hooks/use-client-groups';
import { useCourseAssigner } from '../hooks/use-course-assigner';
import { useKbLanguage } from '../hooks/use-kb-language';
import {
  useKBAssignmentsForCourse,
  useKBCategories,
  useKBCourses,
  useKBCoursesByCategory,
  useKBCoursesWithoutCategory,
} from '../hooks/use-knowledge-base';
import { kbDescription, kbTitle } from '../lib/kb-rows';

/**
 * The heading is shown and also names the section for screen readers, so it should tell the two
 * pickers apart.
 */
function Picker({
  heading,
  onClose,
  children,
}: {
  heading: string;
  onClose: () => void;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  return (
    <section aria-label={heading} className="flex flex-col gap-3 border-hairline border-b pb-4">
      <div className="flex h-7 items-center justify-between">
        <h3 className="font-semibold">{heading}</h3>
        <GlyphButton icon="close" label={t('kb.form.cancel')} onClick={onClose} />
      </div>
      {children}
    </section>
  );
}

interface InlineCoursePickerProps {
  clientUserId: string;
  /**
   * The picker keeps no record of what it has just assigned, so a course leaves the list when its
   * id arrives here.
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
  // The category has three states: undefined before a choice, null for the courses without a
  // category, otherwise an id. Hooks can't be called conditionally, so both reads run in each
  // state and the choice between them is made below.
  const filed = useKBCoursesByCategory(categoryId).data;
  const unfiled = useKBCoursesWithoutCategory().data;
  // The chip for courses without a category appears once there is at least one such course.
  const chips = [
    ...(categories.data ?? []).map((row) => ({ id: row.id, title: kbTitle(row, lang) })),
    ...(unfiled?.length ? [{ id: null, title: t('kb.noCategory') }] : []),
  ];
  // Stays undefined until the courses are there, which is not the same as an empty array: the line
  // that all are assigned appears for the empty array alone, and not during loading.
  const candidates = (categoryId === null ? unfiled : filed)?.filter(
    ({ id }) => !excludeCourseIds.includes(id),
  );
  // One assigner serves all the rows, so during a write each button is disabled and not just the
  // one pressed.
  const assigner = useCourseAssigner();
  const hint = chips.length > 0 ? 'kb.assignments.pickCategory' : 'kb.empty.noCourses';
  // Pressing the chosen chip again goes back to undefined, which brings back the hint. The strict
  // comparison matters: before a choice, the chip with the null id must not look pressed.
  return (
    <Picker heading={t('kb.assignments.pickerHeading')} onClose={onClose}>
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
      {categoryId === undefined && <p className="text-foreground-muted">{t(hint)}</p>}
      {candidates?.length === 0 && (
        <p className="text-foreground-muted">{t('kb.assignments.allAssigned')}</p>
      )}
      {candidates?.map((course) => (
        <div key={course.id} className="flex items-center gap-3">
          <div className="min-w-0 flex-1">
            <p className="truncate font-medium">{kbTitle(course, lang)}</p>
            <p className="truncate text-2xs text-foreground-muted">{kbDescription(course, lang)}</p>
          </div>
          <Button
            variant="secondary"
            size="sm"
            disabled={assigner.isBusy}
            onClick={() => assigner.toClient(course.id, kbTitle(course, lang), clientUserId)}
          >
            {t('kb.assignments.assign')}
          </Button>
        </div>
      ))}
    </Picker>
  );
}

/**
 * Assigns one course to those members of a group who don't have it yet. The group and the course
 * can be chosen in either order, and the preview gives the number of members and of those skipped
 * before anything is written.
 */
export function InlineGroupCoursePicker({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const lang = useKbLanguage();
  const [groupId, setGroupId] = useState('');
  const [courseId, setCourseId] = useState('');
  const groups = useClientGroups();
  const courses = useKBCourses();
  const members = useClientGroupMembers(groupId);
  const holders = useKBAssignmentsForCourse(courseId);
  const assigner = useCourseAssigner();
  // Shows one failure at a time, the first in this order, and the retry repeats that read alone. A
  // second failure comes up once the first has cleared.
  const failed = [groups, courses, members, holders].find(({ error }) => error);
  // The set counts a member who is listed twice once. It also accepts undefined, so the list is
  // simply empty while the members load.
  const memberIds = [...new Set(members.data)];
  // Until the holders have loaded, each member counts as missing, so these figures mean something
  // only once isReady is true.
  const missing = memberIds.filter(
    (id) => !holders.data?.some(({ assigned_to }) => assigned_to === id),
  );
  // With 5 members of whom 2 hold the course, 3 are missing and 2 are skipped.
  const skipped = memberIds.length - missing.length;
  const isReady = Boolean(groupId && members.data && holders.data);

  // The button stays disabled even when all is loaded if nobody is missing, as there would be
  // nothing to assign.
  return (
    <Picker heading={t('kb.assignments.assignToGroup')} onClose={onClose}>
      {failed && (
        <ErrorState variant="compact" error={failed.error} onRetry={() => void failed.refetch()} />
      )}
      <div className="grid grid-cols-2 gap-4">
        <Select
          label={t('kb.assignments.group')}
          value={groupId}
          options={groups.data?.map(({ id, name }) => ({ value: id, label: name })) ?? []}
          onChange={({ target }) => setGroupId(target.value)}
        />
        <SearchableSelect
          label={t('kb.assignments.course')}
          value={courseId}
          options={
            courses.data?.map((course) => ({ value: course.id, label: kbTitle(course, lang) })) ??
            []
          }
          onChange={setCourseId}
        />
      </div>
      <div className="flex items-center justify-between gap-3 text-foreground-muted">
        {isReady
          ? t('kb.assignments.groupPreview', { count: memberIds.length, skipped })
          : t('kb.assignments.pickGroup')}
        <Button
          size="sm"
          loading={assigner.isBusy}
          disabled={!isReady || missing.length === 0}
          onClick={() => assigner.toMembers(courseId, missing, skipped, onClose)}
        >
          {t('kb.assignments.assign')}
        </Button>
      </div>
    </Picker>
  );
}
