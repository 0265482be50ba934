/*
 * Lets the user choose who sees their chat presence. The stored choice is read into the query
 * cache under the user's id, and a successful save puts the server's reply there, so no second
 * read is needed. If reading fails, a retry button takes the place of the selection.
 */
import { isOneOf } from '@shared/core/guards';
import { CHAT_PRESENCE_VISIBILITY_VALUES } from '@shared/sdk/schema/vocabulary';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { SettingsGroup, SettingsRow } from '@/components/settings-group';
import { Button, Select } from '@/components/ui';
import { ipc } from '@/lib/ipc';
import { unwrap } from '@/lib/ipc/unwrap';
import { queryKeys } from '@/lib/query/keys';
import { useMutation, useQuery } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';

async function readPrivacy() {
  const privacy = unwrap(await ipc.chat.getPresencePrivacy());
  // An empty reply has to count as an error. Returned as data, it would leave the selection
  // disabled with no way to retry.
  if (!privacy) throw new Error('Presence privacy unavailable');
  return privacy;
}

/**
 * The request does not use `userId`. It travels with the choice so that `onSuccess` can build the
 * right cache key.
 */
async function writePrivacy({ visibility }: { userId: string; visibility: string }) {
  const reply = await ipc.chat.updatePresencePrivacy(visibility);
  if (!reply.success || !reply.data) throw new Error('Presence privacy not saved');
  return reply.data;
}

export function PresencePrivacySetting() {
  const { t } = useTranslation();
  // Without a user the query does not run and the selection is disabled. As the id is part of the
  // key, one account never shows the cached choice of another.
  const userId = useAuthStore((state) => state.userId);
  const { data, isError, refetch } = useQuery({
    queryKey: queryKeys.ownSettings.presencePrivacy(userId),
    queryFn: readPrivacy,
    enabled: Boolean(userId),
    meta: { background: true },
  });
  const save = useMutation({
    mutationFn: writePrivacy,
    meta: { silent: true },
    // Under the key of whoever chose it, who may have signed out meanwhile.
    onSuccess: (saved, choice, _prepared, { client }) =>
      client.setQueryData(queryKeys.ownSettings.presencePrivacy(choice.userId), saved),
    onError: () => toast.error(t('presencePrivacy.SaveFailed')),
  });
  // Shows the choice while it is being saved. After a failure the cache is unchanged, so the
  // selection falls back to the previous value.
  const current = save.isPending ? save.variables.visibility : data?.presence_visibility;

  function choose(visibility: string): void {
    // The selection hands over a plain string, so it is checked against the known values. Choosing
    // the current value again sends nothing.
    if (userId && visibility !== current && isOneOf(CHAT_PRESENCE_VISIBILITY_VALUES, visibility)) {
      save.mutate({ userId, visibility });
    }
  }

  return (
    <SettingsGroup title={t('presencePrivacy.Title')}>
      <SettingsRow
        label={t('presencePrivacy.Help')}
        description={
          isError && (
            <span role="alert" className="text-danger-ink">
              {t('presencePrivacy.LoadFailed')}
            </span>
          )
        }
      >
        {isError ? (
          <Button variant="secondary" onClick={() => refetch()}>
            {t('common.retry')}
          </Button>
        ) : (
          <div className="w-48">
            <Select
              aria-label={t('presencePrivacy.Title')}
              value={current ?? ''}
              disabled={!userId || !current || save.isPending}
              options={CHAT_PRESENCE_VISIBILITY_VALUES.map((value) => ({
                value,
                label: t(`presencePrivacy.${value}`),
              }))}
              onChange={({ target }) => choose(target.value)}
            />
          </div>
        )}
      </SettingsRow>
    </SettingsGroup>
  );
}
