/*
 * Offers a button that opens the generator dialog for a new personal generator, and answers
 * outside create requests with the same dialog. Both are available only to users who may create
 * generators.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useCreateRequest } from '@/hooks/use-create-request';
import { useTablePermission } from '@/hooks/use-table-permission';
import { GeneratorDialog } from './generators/generator-dialog';

/** Opens the form of a personal recurring task, also when another screen asks for it. */
export function RecurringTaskButton({ requestedFor }: { requestedFor: string }) {
  const { t } = useTranslation();
  const { canCreate } = useTablePermission('task_generators');
  // Undefined keeps the dialog closed. An empty string opens it without a client, so the check
  // below must compare with undefined and not test for truthiness.
  const [clientId, setClientId] = useState<string>();
  useCreateRequest('task-recurring', () => setClientId(requestedFor), { enabled: canCreate });
  if (!canCreate) return null;
  return (
    <>
      <GlyphButton
        icon="repeat"
        label={t('taskGenerators.createPersonal')}
        onClick={() => setClientId('')}
      />
      {clientId !== undefined && (
        <GeneratorDialog
          opened={null}
          personal
          clientId={clientId}
          onClose={() => setClientId(undefined)}
        />
      )}
    </>
  );
}
