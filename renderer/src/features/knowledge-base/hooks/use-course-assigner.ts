/*
 * Assigns courses in two ways that share one write: assign rejects on failure for callers that
 * handle it themselves, and toClient adds busy state, toasts and usage tracking.
 */
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { useAction } from '@/hooks/use-action';
import { showSuccessToast } from '@/lib/feedback';
import { WordedError } from '@/lib/friendly-error';
import { trackUsage } from '@/lib/usage/reporting';
import { useAuthStore } from '@/stores/auth-store';
import { showKBFailure } from '../lib/kb-failure-toast';
import { useAssignKBCourse } from './use-knowledge-base';

/** An assignment has no group: each member of one gets their own. */
export function useCourseAssigner() {
  const { t } = useTranslation();
  const { mutateAsync } = useAssignKBCourse();
  const { run, isBusy } = useAction((error) =>
    error instanceof WordedError ? toast.error(error.message) : showKBFailure(error),
  );

  async function assign(course_id: string, assigned_to: string): Promise<void> {
    // Read at the moment of the call, so the assignment carries the account that is signed in
    // then.
    const { companyId: company_id, userId: assigned_by } = useAuthStore.getState();
    // The message is already translated, so the error handler above shows it as it is.
    if (!company_id || !assigned_by) throw new WordedError(t('kb.assignments.missingAuth'));
    await mutateAsync({ course_id, assigned_to, assigned_by, company_id });
  }

  return {
    isBusy,
    assign,
    toClient: (courseId: string, title: string, clientId: string) =>
      run(async () => {
        // Tracking and the success toast wait for the write; a failure skips both.
        await assign(courseId, clientId);
        trackUsage('kb_assigned', {});
        showSuccessToast(t('kb.assignments.assigned', { title }));
      }),
  };
}
