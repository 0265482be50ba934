/*
 * Renders a button that opens the studio tab for a client, using the company and the client's
 * current contract as its context.
 */
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useCompanyId } from '@/hooks/use-company-id';
import { openTab } from '@/stores/layout-store';
import { studioClientContext, studioTab } from '../lib/studio-context';

export function ClientProgramStudioAction({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  const companyId = useCompanyId();
  const { contract, contracts } = useWorkspaceContract(clientId);
  // The contract id is undefined while there is no current contract, and the helper decides
  // whether that still makes a context.
  const context = studioClientContext({ companyId, clientId, contractId: contract?.id });
  // Without a context there is no tab to open, so no button is shown.
  if (!context) return null;
  return (
    <Button
      variant="secondary"
      size="sm"
      disabled={contracts.isLoading}
      onClick={() => openTab(studioTab(context))}
    >
      <UIcon name="clipboard" size={14} />
      {t('programStudio.clientEntry')}
    </Button>
  );
}
