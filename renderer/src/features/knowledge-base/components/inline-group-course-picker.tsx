/*
 * Assigns one course to the members of a client group who don't have it yet. The outer component
 * holds the two selections and reads the group's members and the course's present holders. Once a
 * group is chosen and both reads have data, MissingMembers works out the difference, previews the
 * numbers and writes one assignment per person. Until then a hint takes its place.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Concerned } from '@/components/concerned';
import { FormerClients } from '@/components/former-clients';
import { Button, ErrorState, Select } from '@/components/ui';
import { SearchableSelect } from '@/components/ui/searchable-select';
import {
  useClientGroupMembers,
  useClientGroups,
  useSeesAllMembers,
} from '@/features/admin/hooks/use-client-groups';
import { useForMany } from '@/hooks/use-for-many';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { joinedRead } from '@/lib/query/read-state';
import { trackUsage } from '@/lib/usage/reporting';
import { useCourseAssigner } from '../hooks/use-course-assigner';
import { useKbLanguage } from '../hooks/use-kb-language';
import { useKBAssignmentsForCourse, useKBCourses } from '../hooks/use-knowledge-base';
import { kbTitle } from '../lib/kb-rows';
import { CoursePickerFrame } from './course-picker-frame';

/**
 * MissingMembers is keyed by group and course, so changing either one mounts it afresh. Without
 * the key, the progress or failure of one pair would still be there for the next.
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
  // Joins the four reads so that a single error message with a single retry stands for them.
  const { error, refetch } = joinedRead([groups, courses, members, holders], undefined);
  // The order matters: if both lists are empty, the missing groups are named first. While a list
  // is still loading its length is undefined, not 0, so the hint asks for a choice instead of
  // claiming that there is nothing.
  const hint =
    groups.data?.length === 0 ? 'noGroups' : courses.data?.length === 0 ? 'noCourses' : 'pickGroup';

  // Stays falsy while the courses load or none is chosen, so the note appears just for a chosen
  // course that isn't public.
  const isPrivate = courses.data?.some((course) => course.id === courseId && !course.is_public);

  return (
    <CoursePickerFrame heading={t('kb.assignments.assignToGroup')} onClose={onClose}>
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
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
            courses.data
              ?.map((course) => ({
                value: course.id,
                label: kbTitle(course, lang),
                hint: course.is_public ? '' : t('kb.private'),
              }))
              .sort((a, b) => a.label.localeCompare(b.label)) ?? []
          }
          onChange={setCourseId}
        />
      </div>
      {isPrivate && <p className="text-foreground-muted">{t('kb.notPublished')}</p>}
      {groupId && members.data && holders.data ? (
        <MissingMembers
          key={`${groupId} ${courseId}`}
          courseId={courseId}
          memberIds={members.data}
          holderIds={holders.data.map(({ assigned_to }) => assigned_to)}
          onClose={onClose}
        />
      ) : (
        <p className="text-foreground-muted">{t(`kb.assignments.${hint}`)}</p>
      )}
    </CoursePickerFrame>
  );
}

interface MissingMembersProps {
  courseId: string;
  memberIds: readonly string[];
  /**
   * Null and undefined entries are harmless, since they equal no member id.
   */
  holderIds: readonly (string | null | undefined)[];
  onClose: () => void;
}

/** Only those who lack the course get it. */
function MissingMembers({ courseId, memberIds, holderIds, onClose }: MissingMembersProps) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  const { assign } = useCourseAssigner();
  // A member id that occurs twice must count once, or the preview would be too high and the person
  // would be assigned twice.
  const members = [...new Set(memberIds)];
  // Members a, b, b, c with holder b give three distinct members and a and c as missing, so the
  // preview reports a count of 3 with 1 skipped.
  const missing = members.filter((id) => !holderIds.includes(id));
  // What remains to be written is read from left, not from missing. The button is disabled when
  // left is empty, which includes a group whose members all have the course.
  const { left, failure, isBusy, run } = useForMany({
    items: missing.map((id) => ({ id, name: nameOf(id) })),
    onClose,
  });
  // The wording differs for a viewer who doesn't see all members, because the count covers just
  // the ids that were read.
  const preview = useSeesAllMembers() ? 'groupPreview' : 'ownGroupPreview';
  return (
    <div className="flex items-center justify-between gap-3 text-foreground-muted">
      <div>
        <p>
          {t(`kb.assignments.${preview}`, {
            count: members.length,
            skipped: members.length - missing.length,
          })}
        </p>
        <p>
          <Concerned left={left} failure={failure} />
        </p>
        <FormerClients among={left} />
      </div>
      <Button
        size="sm"
        loading={isBusy}
        disabled={left.length === 0}
        onClick={() =>
          run({
            // This is the bare assign, which rejects on failure and shows no toast of its own. The
            // result for each person thus reaches run, which can report who is left.
            write: ({ id }) => assign(courseId, id),
            entities: ['kbAssignments'],
            done({ length: count }) {
              // Counted once for the whole run: a group of twelve adds one usage event, not
              // twelve. The number of people appears in the returned message instead.
              trackUsage('kb_assigned', {});
              return t('kb.assignments.groupAssigned', { count });
            },
          })
        }
      >
        {t('kb.assignments.assign')}
      </Button>
    </div>
  );
}
