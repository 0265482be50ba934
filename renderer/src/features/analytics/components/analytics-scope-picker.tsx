/*
 * Lets the user switch between the whole portfolio and a single client. Choosing a client closes
 * the popover at once, loads that client's contracts through the query cache and then reports the
 * client together with the contract selected for today. The parent owns the scope; this component
 * keeps only the open state and a counter that tells the latest choice from earlier ones still
 * waiting for an answer.
 */
import { selectClientContract } from '@shared/contracts/contract-life';
import { clientNameOf } from '@shared/people/display-name';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ClientPicker } from '@/components/library/client-picker';
import { Button, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { PopoverCard } from '@/components/ui/popover-card';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { fetchClientContracts } from '@/hooks/use-client-contracts';
import type { ClientListItem } from '@/hooks/use-clients';
import { useCompanyId } from '@/hooks/use-company-id';
import { todayLocalKey } from '@/lib/format';
import { queryKeys } from '@/lib/query/keys';
import { useQueryClient } from '@/lib/query/view-query';
import { type AnalyticsScope, PORTFOLIO } from '../lib/analytics-scope';

interface AnalyticsScopePickerProps {
  scope: AnalyticsScope;
  onChange: (scope: AnalyticsScope) => void;
}

/** The whole portfolio, or one client with the contract that is current today. */
export function AnalyticsScopePicker({ scope, onChange }: AnalyticsScopePickerProps) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const companyId = useCompanyId();
  const [isOpen, setOpen] = useState(false);
  const anchorRef = useRef<HTMLButtonElement>(null);
  // A ref, not state: a choice still waiting must read the newest number after its `await`, and
  // counting up needs no render.
  const lastChoice = useRef(0);

  const close = () => setOpen(false);

  // Clearing also counts as a choice, so a client lookup still under way cannot undo it.
  async function choose(client: ClientListItem | null): Promise<void> {
    const choice = ++lastChoice.current;
    const identity = currentActorScope();
    close();
    if (!client) return onChange(PORTFOLIO);
    const contracts = await cache
      .fetchQuery({
        queryKey: queryKeys.clients.contracts(client.id),
        queryFn: fetchClientContracts(client.id, companyId),
      })
      // The cache has shown the error; the scope stays as it was.
      .catch(() => null);
    // Say Kim takes number 1 and Lou number 2: when Kim's contracts arrive late, 1 no longer
    // equals 2 and they are dropped. The identity check likewise drops an answer requested under
    // another account.
    if (!contracts || choice !== lastChoice.current || identity !== currentActorScope()) return;
    // A client without a matching contract is still reported, with a null contract id.
    onChange({
      clientUserId: client.id,
      clientContractId: selectClientContract(contracts, todayLocalKey())?.id ?? null,
      clientName: clientNameOf(client),
    });
  }

  return (
    <div className="flex items-center gap-1">
      <Button
        ref={anchorRef}
        variant="secondary"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <UIcon name={scope.clientUserId ? 'user' : 'users'} size={14} />
        <span className="max-w-48 truncate">
          {scope.clientName ?? t('analytics.scope.portfolio')}
        </span>
        <UIcon name="chevron-down" size={14} />
      </Button>
      {scope.clientUserId && (
        <GlyphButton icon="close" label={t('analytics.scope.clear')} onClick={() => choose(null)} />
      )}
      {isOpen && (
        <PopoverCard
          aria-label={t('common.chooseClient')}
          anchorRef={anchorRef}
          onClose={close}
          className="w-80 p-3"
        >
          <ClientPicker
            autoFocus
            value={scope.clientUserId}
            onChange={(_, client) => choose(client)}
          />
        </PopoverCard>
      )}
    </div>
  );
}
