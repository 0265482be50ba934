/*
 * Shows the courses assigned to one client and offers ways to assign more or to remove one. The
 * assignments come from one query and the progress from another, and the two are joined by course
 * id during rendering, so the list can appear before any progress is known. Two buttons above the
 * list each open an inline picker, which takes the place of the buttons until it closes. A removal
 * runs as a mutation whose outcome is reported as a toast.
 */
import type { ClientCourseProgress } from '@shared/bridge/members/courses';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { ReadView } from '@/components/read-view';
import { Badge, Button, EmptyState, UIcon } from '@/components/ui';
import { ProgressBar } from '@/components/ui/progress-bar';
import type { PanelProps } from '@/features/contribution';
import { showSuccessToast } from '@/lib/feedback';
import { formatDate } from '@/lib/format';
import { InlineCoursePicker } from '../components/inline-course-picker';
import { InlineGroupCoursePicker } from '../components/inline-group-course-picker';
import { PrivateBadge } from '../components/private-badge';
import { useKBDeadLetterToasts } from '../hooks/use-kb-dead-letter-toasts';
import { useKbLanguage } from '../hooks/use-kb-language';
import {
  useClientCourseProgress,
  useKBAssignmentsForClient,
  useUnassignKBCourse,
} from '../hooks/use-knowledge-base';
import { showKBFailure } from '../lib/kb-failure-toast';
import { kbTitle } from '../lib/kb-rows';

export function ClientKBAssignmentsPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const lang = useKbLanguage();
  const assignments = useKBAssignmentsForClient(clientId);
  // Looked up by course id, not by assignment id. A missing map and a missing entry both reach the
  // row as undefined.
  const progressByCourse = useClientCourseProgress(clientId);
  const unassign = useUnassignKBCourse();
  // Undefined means that no picker is open, which is when the count and the two buttons show. A
  // single value for both pickers keeps them from being open together.
  const [picker, setPicker] = useState<'course' | 'group'>();
  const closePicker = () => setPicker(undefined);
  useKBDeadLetterToasts();

  // The failure handler is the second argument of then, so it handles a rejected mutation but not
  // an error thrown by the success toast. The promise is returned so that it reaches the delete
  // button through onRemove.
  const remove = (id: string) =>
    unassign.mutateAsync(id).then(() => showSuccessToast(t('kb.toast.unassigned')), showKBFailure);

  // The course picker is given the ids of the courses already assigned, to leave them out. The
  // group picker gets no client id, because its choice is not tied to this client. An empty title
  // falls back to the first eight characters of the course id, so "3f2a9c1e-77b0" is labelled
  // "Course 3f2a9c1e".
  return (
    <ReadView read={assignments}>
      {(rows) => (
        <div className="flex max-w-160 flex-col gap-3">
          {picker === 'course' && (
            <InlineCoursePicker
              clientUserId={clientId}
              excludeCourseIds={rows.map(({ course }) => course.id)}
              onClose={closePicker}
            />
          )}
          {picker === 'group' && <InlineGroupCoursePicker onClose={closePicker} />}
          {!picker && (
            <div className="flex items-center gap-2">
              <span className="flex-1 text-foreground-muted">
                {t('kb.assignments.count', { count: rows.length })}
              </span>
              <Button variant="secondary" size="sm" onClick={() => setPicker('group')}>
                <UIcon name="user-group-3" size={14} />
                {t('kb.assignments.assignToGroup')}
              </Button>
              <Button variant="secondary" size="sm" onClick={() => setPicker('course')}>
                <UIcon name="plus" size={14} />
                {t('kb.assignments.assignCourse')}
              </Button>
            </div>
          )}
          {rows.length === 0 && (
            <EmptyState
              icon="book"
              title={t('kb.assignments.emptyTitle')}
              description={t('kb.assignments.emptyBody')}
            />
          )}
          <ul className="flex flex-col gap-4 empty:hidden">
            {rows.map(({ id, course }) => (
              <AssignmentRow
                key={id}
                title={
                  kbTitle(course, lang) ||
                  t('kb.assignments.courseLabel', { id: course.id.slice(0, 8) })
                }
                isPublished={course.is_public === true}
                progress={progressByCourse?.get(course.id)}
                onRemove={() => remove(id)}
              />
            ))}
          </ul>
        </div>
      )}
    </ReadView>
  );
}

interface AssignmentRowProps {
  title: string;
  /**
   * True when is_public is exactly true; a null or missing flag counts as private and shows the
   * badge.
   */
  isPublished: boolean;
  /** Absent while it loads. */
  progress: ClientCourseProgress | undefined;
  /**
   * Typed as unknown so that a handler may return its promise.
   */
  onRemove: () => unknown;
}

function AssignmentRow({ title, isPublished, progress, onRemove }: AssignmentRowProps) {
  const { t } = useTranslation();
  // Missing progress counts as 0 here, so the bar is drawn empty from the start and the row does
  // not jump. The badge tests progress itself and stays away until there are real numbers.
  const percent = progress?.percent ?? 0;
  // Done means exactly 100. With 3 of 4 lessons and 75 percent the badge is "info" and the bar
  // keeps its accent colour; at 100 both turn to "success", and at 0 the badge is "default".
  const isDone = percent === 100;
  return (
    <li className="flex flex-col gap-1">
      <div className="flex items-center gap-2">
        <span title={title} className="flex-1 truncate font-medium">
          {title}
        </span>
        {!isPublished && <PrivateBadge />}
        {progress && (
          <Badge
            className="figures"
            variant={isDone ? 'success' : percent > 0 ? 'info' : 'default'}
          >
            {progress.completedLessons}/{progress.totalLessons} · {percent}%
          </Badge>
        )}
        <DeleteButton
          label={t('kb.assignments.unassignAria')}
          message={t('kb.confirm.unassign')}
          confirmLabel={t('common.remove')}
          onDelete={onRemove}
        />
      </div>
      <ProgressBar aria-label={title} percent={percent} tone={isDone ? 'success' : 'accent'} />
      {progress?.lastCompletedAt && (
        <p className="text-2xs text-foreground-subtle">
          {t('kb.assignments.lastCompleted', { date: formatDate(progress.lastCompletedAt) })}
        </p>
      )}
    </li>
  );
}
