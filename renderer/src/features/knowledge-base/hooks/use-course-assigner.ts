import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { useAction } from '@/hooks/use-action';
import { failuresOfEach } from '@/lib/failures-of-each';
import { showSuccessToast } from '@/lib/feedback';
import { trackUsage } from '@/lib/usage/reporting';
import { useAuthStore } from '@/stores/auth-store';
import { showKBFailure } from '../lib/kb-failure-toast';
import { useAssignKBCourse } from './use-knowledge-base';

type Assign = (courseId: string, clientId: string) => Promise<unknown>;

export function useCourseAssigner() {
  const { t } = useTranslation();
  const { mutateAsync } = useAssignKBCourse();
  const { run, isBusy } = useAction(showKBFailure);

  function signedIn(action: (assign: Assign) => Promise<void>): void {
    const { companyId: company_id, userId: assigned_by } = useAuthStore.getState();
    if (!company_id || !assigned_by) return void toast.error(t('kb.assignments.missingAuth'));
    const assign: Assign = (course_id, assigned_to) =>
      mutateAsync({ id: crypto.randomUUID(), course_id, assigned_to, assigned_by, company_id });
    void run(() => action(assign));
  }

  return {
    isBusy,
    toClient: (courseId: string, title: string, clientId: string) =>
      signedIn(async (assign) => {
        await assign(courseId, clientId);
        trackUsage('kb_assigned', {});
        showSuccessToast(t('kb.assignments.assigned', { title }));
      }),
    /** An assignment has no group, so each member gets their own. `onDone` waits for all of them. */
    toMembers: (
      courseId: string,
      clientIds: readonly string[],
      skipped: number,
      onDone: () => void,
    ) =>
      signedIn(async (assign) => {
        const failed = (await failuresOfEach(clientIds, (id) => assign(courseId, id))).length;
        const assigned = clientIds.length - failed;
        const outcome = t('kb.assignments.groupOutcome', { assigned, skipped, failed });
        if (assigned > 0) trackUsage('kb_assigned', {});
        if (failed > 0) return void toast.error(outcome);
        showSuccessToast(outcome);
        onDone();
      }),
  };
}
