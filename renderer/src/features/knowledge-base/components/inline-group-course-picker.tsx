import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState, Select } from '@/components/ui';
import { SearchableSelect } from '@/components/ui/searchable-select';
import {
  useClientGroupMembers,
  useClientGroups,
  useSeesAllMembers,
} from '@/features/admin/hooks/use-client-groups';
import { useCourseAssigner } from '../hooks/use-course-assigner';
import { useKbLanguage } from '../hooks/use-kb-language';
import { useKBAssignmentsForCourse, useKBCourses } from '../hooks/use-knowledge-base';
import { kbTitle } from '../lib/kb-rows';
import { CoursePickerFrame } from './course-picker-frame';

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
  const failed = [groups, courses, members, holders].find(({ error }) => error);
  const memberIds = [...new Set(members.data)];
  const missing = memberIds.filter(
    (id) => !holders.data?.some(({ assigned_to }) => assigned_to === id),
  );
  const skipped = memberIds.length - missing.length;
  const preview = useSeesAllMembers() ? 'groupPreview' : 'ownGroupPreview';
  const isReady = Boolean(groupId && members.data && holders.data);
  const hint =
    groups.data?.length === 0 ? 'noGroups' : courses.data?.length === 0 ? 'noCourses' : 'pickGroup';

  return (
    <CoursePickerFrame heading={t('kb.assignments.assignToGroup')} onClose={onClose}>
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
          ? t(`kb.assignments.${preview}`, { count: memberIds.length, skipped })
          : t(`kb.assignments.${hint}`)}
        <Button
          size="sm"
          loading={assigner.isBusy}
          disabled={!isReady || missing.length === 0}
          onClick={() => assigner.toMembers(courseId, missing, skipped, onClose)}
        >
          {t('kb.assignments.assign')}
        </Button>
      </div>
    </CoursePickerFrame>
  );
}
