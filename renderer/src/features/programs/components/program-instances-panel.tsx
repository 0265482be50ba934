/*
 * Lets a person choose a recipient and one of their programs, and opens the editor on it. The
 * recipient gives the contract, the contract gives the list, and the selected id is looked up in
 * that list on every render. The editor is keyed by the record's id: a refetch keeps it mounted,
 * while another program starts a new one.
 */
import type { StudioScope } from '@shared/programs/studio-protocol';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState, Select } from '@/components/ui';
import { hasStatus } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import {
  type StudioRecipient,
  useStudioInstances,
  useStudioRecipient,
} from '../hooks/use-studio-reads';
import { ManagedInstanceLoader } from './managed-instance-editor';
import { RecipientFields } from './recipient-fields';

export interface InstanceChoice extends StudioRecipient {
  readonly instanceId?: string | undefined;
}

export function ProgramInstancesPanel({
  scope,
  context,
  onShowTemplates,
}: {
  scope: StudioScope;
  context: InstanceChoice | undefined;
  onShowTemplates: () => void;
}) {
  const { t } = useTranslation();
  const recipient = useStudioRecipient(scope, context);
  const { contractId } = recipient;
  const { userId = '' } = useAuthStore();
  // Read from `context` on the first render only; a later change of `context` does not move the
  // selection.
  const [selectedId, setSelectedId] = useState(context?.instanceId ?? '');
  const { data, error, refetch } = useStudioInstances(scope, contractId);
  // These answers empty the list even if older data is still held, which also closes an open
  // editor. Other errors leave the data in place, so a failed refetch does not interrupt editing.
  const isDenied = hasStatus(error, 401, 403, 404);
  const instances = isDenied ? [] : (data?.instances ?? []);
  // False while nothing has been read, so the empty state does not flash up during loading.
  // `instances` is empty then too and cannot tell the two apart.
  const hasNone = data?.instances.length === 0;
  const hint = scope === 'personal' ? 'noneAssignedOwnHint' : 'noneAssignedHint';
  // An id that is not in the list opens nothing, but it is kept: a program named by `context`
  // opens once the list arrives.
  const record = instances.find(({ id }) => id === selectedId);

  // Replaces the recipient's own `choose` in the fields below, so that a new recipient also clears
  // the program chosen for the last one.
  function choose(next: StudioRecipient): void {
    recipient.choose(next);
    setSelectedId('');
  }

  return (
    <section className="flex flex-col gap-4">
      <div>
        <h2 className="font-semibold">{t('programStudio.assignedPrograms')}</h2>
        <p className="text-foreground-muted">{t('programStudio.assignedHelp')}</p>
      </div>
      <div className="grid max-w-240 grid-cols-3 items-start gap-4">
        <RecipientFields recipient={{ ...recipient, choose }} />
        <Select
          label={t('programStudio.assignedPrograms')}
          placeholder={t(hasNone ? 'programStudio.noneAssigned' : 'programStudio.chooseProgram')}
          disabled={instances.length === 0}
          value={record?.id ?? ''}
          options={instances.map(({ id, source, status }) => ({
            value: id,
            label: `${source.name} · ${t(status === 'published' ? 'programStudio.active' : 'programStudio.draft')}`,
          }))}
          onChange={({ target }) => setSelectedId(target.value)}
        />
      </div>
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {hasNone && !error && (
        <EmptyState
          className="mt-8"
          icon="clipboard"
          title={t('programStudio.noneAssignedTitle')}
          description={t(`programStudio.${hint}`)}
          action={
            <Button variant="secondary" onClick={onShowTemplates}>
              {t('programStudio.showTemplates')}
            </Button>
          }
        />
      )}
      {record && (
        <ManagedInstanceLoader
          key={record.id}
          scope={scope}
          contractId={contractId}
          clientId={scope === 'personal' ? userId : recipient.clientId}
          initial={record}
        />
      )}
    </section>
  );
}
