/*
 * Shows the AI settings in three layers. The page checks whether any AI is on, `Connections` loads
 * the state and deals with errors, and `Sections` draws the groups once there is a state. One
 * action object and one grant choice are made in `Sections` and handed down, so that the groups
 * agree on what is selected and what is running.
 */
import { AI_AVAILABILITY, hasAi } from '@shared/ai/availability';
import type { AiUiState } from '@shared/ai/records';
import { useTranslation } from 'react-i18next';
import { SettingsGroup } from '@/components/settings-group';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { SettingsPage } from '@/features/settings/components/settings-page';
import { AiDisabled } from '../components/ai-disabled';
import { AiSetupGuide } from '../components/connections/ai-setup-guide';
import { ConnectionList } from '../components/connections/connection-list';
import { GrantForm } from '../components/connections/grant-form';
import { ProposalList } from '../components/connections/proposal-list';
import { useAiAction, useAiState } from '../hooks/use-ai-state';
import { useGrantChoice } from '../hooks/use-grant-choice';

interface PageProps {
  readonly clientId?: string | undefined;
}

/** Where a trainer decides what AI may see and what it may change. */
export function AiConnectionsPage({ clientId }: PageProps) {
  // `Connections` mounts only when some AI is on, so its state query doesn't run while AI is off.
  const { t } = useTranslation();
  return (
    <SettingsPage section="ai" title={t('ai.title')}>
      {hasAi() ? <Connections clientId={clientId} /> : <AiDisabled />}
    </SettingsPage>
  );
}

function Connections({ clientId }: PageProps) {
  const { t } = useTranslation();
  // `state` and `error` can both be set, when a later read fails after an earlier one succeeded.
  const { data: state, error, isFetching, refetch } = useAiState();
  // In that case the sections stay, with a compact error above them. Without data the error stands
  // alone, and the loading state shows only while there is neither data nor an error.
  return (
    <>
      {AI_AVAILABILITY.mcp && <p className="py-3 text-foreground-muted">{t('ai.explanation')}</p>}
      {error && (
        <ErrorState
          variant={state ? 'compact' : 'default'}
          message={error.message}
          onRetry={() => void refetch()}
          retryDisabled={isFetching}
        />
      )}
      {state ? <Sections state={state} clientId={clientId} /> : !error && <LoadingState />}
    </>
  );
}

/**
 * Mounted only with a loaded state, so the hooks below never have to handle a missing one.
 */
function Sections({ state, clientId }: PageProps & { state: AiUiState }) {
  const { t } = useTranslation();
  // Shared by all three groups. Giving each its own would let one group start an action without
  // the others knowing of it.
  const action = useAiAction();
  // The client id only seeds the selection; a different id on a later render doesn't move a client
  // that is already chosen.
  const choice = useGrantChoice(state, clientId);
  // `connection` is undefined when every connection is revoked or none exists, and then a hint
  // replaces the grant form. A newly created connection is selected through `onCreated`, so the
  // form turns to it.
  const { connection, client, contractId } = choice;
  return (
    <>
      {AI_AVAILABILITY.mcp && !state.running && (
        <ErrorState variant="compact" message={t('ai.transportUnavailable')} />
      )}
      <SettingsGroup title={t('ai.connections')}>
        <ConnectionList
          connections={choice.connections}
          running={state.running}
          action={action}
          onCreated={choice.setConnectionId}
        />
      </SettingsGroup>
      <SettingsGroup title={t('ai.grants')}>
        {connection ? (
          <GrantForm state={state} choice={choice} connection={connection} action={action} />
        ) : (
          <p className="text-foreground-muted">{t('ai.connectFirst')}</p>
        )}
      </SettingsGroup>
      <SettingsGroup title={t('ai.proposals')}>
        <ProposalList state={state} action={action} />
      </SettingsGroup>
      {AI_AVAILABILITY.mcp && <AiSetupGuide client={client && { ...client, contractId }} />}
    </>
  );
}
