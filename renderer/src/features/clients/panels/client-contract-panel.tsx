/*
 * Shows a client's contracts as cards sorted by their state, with buttons that open the
 * administration in tabs. The panel reads the contracts and their states through separate hooks,
 * joins them by contract id, and gives each card its contract, state and end. A card reads its own
 * trainer assignments, so it can appear before its trainers are known, and a failed read shows
 * inside that card. Nothing here writes to a contract.
 */
import { isClosed } from '@shared/contracts/contract-changes';
import { type ContractState, contractEnds } from '@shared/contracts/contract-life';
import { groupTrainersByContract } from '@shared/people/trainer-rosters';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Badge, Button, EmptyState, ErrorState, UIcon } from '@/components/ui';
import type { BadgeVariant } from '@/components/ui/badge';
import { useContractAssignments } from '@/features/admin/hooks/use-company-contracts';
import type { PanelProps } from '@/features/contribution';
import { WORKSPACE_EMBEDS } from '@/features/registry';
import { useIsAssigned } from '@/hooks/use-assignment';
import { useClientContracts, useContractStates } from '@/hooks/use-client-contracts';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import type { ClientContract } from '@/lib/contract-name';
import { enumLabel } from '@/lib/enum-label';
import { formatCalendarDate } from '@/lib/format';
import { contractTab, screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';

/** In the order of the cards; those with a newer server's status come last. */
const STATUS_TONES: Readonly<Record<string, BadgeVariant>> = {
  active: 'success',
  upcoming: 'default',
  expired: 'danger',
  pending: 'warning',
  inactive: 'default',
  terminated: 'danger',
  archived: 'default',
  paused: 'default',
} satisfies Record<NonNullable<ContractState>, BadgeVariant>;

/**
 * Object.keys keeps the order in which these keys are written, so moving an entry in STATUS_TONES
 * also moves the cards: active is 0, upcoming 1, paused 7.
 */
const STATUS_ORDER = Object.keys(STATUS_TONES);

/**
 * A missing or unlisted state gets the length of the list, 8, and so sorts behind paused at 7.
 * Without the includes check, indexOf would give -1 and put an unlisted state before active.
 */
const rankOf = (state: ContractState): number =>
  state && STATUS_ORDER.includes(state) ? STATUS_ORDER.indexOf(state) : STATUS_ORDER.length;

/** Read-only: contracts are changed in the administration. */
export function ClientContractPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  // The embed may be absent, so it is tested before use. The capital letter matters: JSX would
  // take a lower-case name for an HTML element.
  const { engagementRibbon: Ribbon } = WORKSPACE_EMBEDS;
  // Decides what an empty list says: that there is no contract, with a hint on where to create
  // one, or that the client is not assigned, without the hint.
  const isAssigned = useIsAssigned(clientId);
  // Looked up by contract id. An id without an entry gives undefined, which sorts last and shows
  // no badge.
  const states = useContractStates(clientId);
  // toSorted returns a new array, so the list from the query keeps its order; contracts of equal
  // rank stay in the order they came in. The ends are worked out from the whole list of contracts,
  // which is why a card is handed its end instead of reading it from its own contract.
  return (
    <ReadView read={useClientContracts(clientId)}>
      {(contracts) => (
        <div className="flex max-w-160 flex-col gap-3">
          {Ribbon && contracts.length > 1 && <Ribbon clientId={clientId} />}
          <div className="flex items-center justify-between text-foreground-muted">
            {t('clients.contract.contractCount', { count: contracts.length })}
            <Button
              variant="secondary"
              size="sm"
              onClick={() =>
                openTab(screenTab('admin-contracts', 'admin.sidebar.items.admin-contracts'))
              }
            >
              <UIcon name="cog" size={14} />
              {t('clients.contract.manageInAdmin')}
            </Button>
          </div>
          {contracts.length === 0 && (
            <EmptyState
              icon="file-signature"
              title={t(isAssigned ? 'clients.contract.emptyTitle' : 'clients.notAssigned')}
              description={isAssigned && t('clients.contract.emptyAdminHint')}
            />
          )}
          {contracts
            .toSorted((a, b) => rankOf(states.get(a.id)) - rankOf(states.get(b.id)))
            .map((contract) => (
              <ContractCard
                key={contract.id}
                contract={contract}
                state={states.get(contract.id)}
                end={contractEnds(contracts).get(contract.id)}
              />
            ))}
        </div>
      )}
    </ReadView>
  );
}

interface ContractCardProps {
  contract: ClientContract;
  state: ContractState;
  /**
   * Null or undefined when there is no end date to show.
   */
  end: string | null | undefined;
}

/**
 * Draws one contract. The state decides the badge and the text offered for an open end: a closed
 * contract passes none, the others pass the translated word for open.
 */
function ContractCard({ contract, state, end }: ContractCardProps) {
  const { t } = useTranslation();
  const nameOf = useColleagueNameResolver();
  const { id, contract_number, start_date, notes } = contract;
  // One read per card. Its data is undefined until the first answer arrives.
  const { data: assignments, error, refetch } = useContractAssignments(id);
  // Three cases follow from this: undefined while nothing is loaded shows neither names nor a
  // warning, an empty list shows the warning that no trainer is assigned, and ids become badges.
  // The empty array stands in for a contract that has no entry among the loaded assignments.
  const trainerIds = assignments && (groupTrainersByContract(assignments).get(id) ?? []);
  // With || an empty title also takes the fallback, which ?? would let through. The same text
  // names the tab that the button opens.
  const title = contract.title || t('clients.contract.titleFallback');
  return (
    <article className="flex flex-col gap-1 rounded-card border border-hairline px-4 py-3">
      <div className="flex items-center gap-2">
        <h3 title={title} className="truncate font-medium">
          {title}
        </h3>
        {state && (
          <Badge variant={STATUS_TONES[state] ?? 'default'}>
            {enumLabel(t, 'contractStatus', state)}
          </Badge>
        )}
        {contract_number && (
          <span className="text-2xs text-foreground-subtle">#{contract_number}</span>
        )}
        <Button
          variant="ghost"
          size="sm"
          className="-mr-2 ml-auto"
          onClick={() => openTab(contractTab(id, title))}
        >
          <UIcon name="external-link" size={14} />
          {t('clients.contract.openInAdmin')}
        </Button>
      </div>
      <p className="figures text-foreground-muted">
        {formatCalendarDate(start_date)} →{' '}
        {formatCalendarDate(end, isClosed({ state }) ? undefined : t('contracts.engagement.open'))}
      </p>
      <div className="flex min-h-5 flex-wrap gap-1">
        {trainerIds?.map((trainerId) => (
          <Badge key={trainerId}>{nameOf(trainerId)}</Badge>
        ))}
        {trainerIds?.length === 0 && (
          <p className="text-warning-ink">{t('clients.contract.noTrainer')}</p>
        )}
      </div>
      {error && <ErrorState variant="compact" error={error} onRetry={() => void refetch()} />}
      {notes && (
        <p title={notes} className="line-clamp-2 text-foreground-muted">
          {notes}
        </p>
      )}
    </article>
  );
}
