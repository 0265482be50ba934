/*
 * Lets the user put a client into a group or take them out of it. The select shows the group from
 * the assignment query, not a local choice, and each change is sent at once with no save button.
 * The option for no group has an empty value, which is sent as null.
 */
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { Select, Spinner } from '@/components/ui';
import {
  useAssignClientToGroup,
  useClientGroupAssignment,
  useClientGroups,
} from '@/features/admin/hooks/use-client-groups';
import { dlog } from '@/lib/data-logger';
import { friendlyError } from '@/lib/friendly-error';

export function GroupAssignment({ clientId }: { clientId: string }) {
  const { t } = useTranslation(undefined, { keyPrefix: 'clients.featureSettings' });
  const groups = useClientGroups();
  const assignment = useClientGroupAssignment(clientId);
  // Shared by the toast and the field's error, so both word a failed save alike. A save error
  // takes precedence over a loading error under the field.
  const failureOf = (error: Error) => t('groupSaveFailed', { error: friendlyError(error) });
  const assign = useAssignClientToGroup(clientId, {
    meta: { silent: true },
    onError(error) {
      dlog.error('[clientGroups]', 'assign failed', error);
      toast.error(failureOf(error));
    },
  });
  // Without this wait, the select would show a grouped client as having no group until the query
  // answered.
  if (assignment.isLoading) return null;
  const group = assignment.data?.group;
  return (
    <div className="flex items-start gap-2">
      <div className="w-80">
        <Select
          label={t('clientGroup')}
          value={group?.id ?? ''}
          options={[
            { value: '', label: t('noGroup') },
            ...(groups.data ?? []).map(({ id, name }) => ({ value: id, label: name })),
          ]}
          disabled={assign.isPending}
          error={
            assign.error
              ? failureOf(assign.error)
              : assignment.isError || groups.error
                ? t('groupLoadError')
                : undefined
          }
          hint={group ? t('groupHint') : undefined}
          onChange={({ target }) => assign.mutate(target.value || null)}
        />
      </div>
      <div className="mt-6 flex h-8 items-center gap-2">
        {group && (
          <span className="size-2 rounded-[1px]" style={{ background: group.color ?? undefined }} />
        )}
        {assign.isPending && <Spinner size="sm" />}
      </div>
    </div>
  );
}
