/*
 * Shows one contract under a header and a strip of tabs, and names the editor tab after it. The
 * contract is read by `params.id` and passed down through `ReadView` to the header and the content
 * of each tab. Which tab is visible is state of this page, above the part that is keyed by
 * contract.
 */
import { isOneOf } from '@shared/core/guards';
import { joinFacts } from '@shared/text/join-facts';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { ReadView } from '@/components/read-view';
import { EmptyState } from '@/components/ui';
import { TabStrip } from '@/components/ui/tabs';
import type { PageProps } from '@/features/contribution';
import { CustomFieldEditor } from '@/features/tasks/components/custom-field-editor';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { useOncePerMount } from '@/hooks/use-once-per-mount';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import type { ClientContract } from '@/lib/contract-name';
import { formatCalendarDate } from '@/lib/format';
import { trackUsage } from '@/lib/usage/reporting';
import { ContractGoalsTab } from '../components/contract-goals-tab';
import { ContractHeader } from '../components/contract-header';
import { HistoryTab } from '../components/contract-history-tab';
import { ContractOverviewTab } from '../components/contract-overview-tab';
import { useContractDetail } from '../hooks/use-contracts';

/**
 * Sets the order of the strip and the ids that `params.tab` may name. A tab added here also needs
 * an icon, a label under `contracts.detail.tabs` and a case in `contentOf`.
 */
const TABS = ['overview', 'goals', 'custom', 'history'] as const;
const ICONS = {
  overview: 'file',
  goals: 'goal',
  custom: 'toggle-right',
  history: 'history',
} as const;

export function ContractDetailPage({ params }: PageProps) {
  const { t } = useTranslation();
  const query = useContractDetail(params.id);
  // An unknown or absent `params.tab` opens the overview. It is only the initial value: a later
  // change of the params doesn't switch the tab of a mounted page.
  const [tab, setTab] = useState(isOneOf(TABS, params.tab) ? params.tab : 'overview');
  const once = useOncePerMount();
  // Goes through `once`, so that several edits during one mount are reported as a single use.
  const reportEdit = () => once('modify', () => trackUsage('contract_saved', { kind: 'modify' }));
  const nameOf = usePersonNameResolver();
  // Until the contract is loaded the fields are undefined, and `client_id &&` below then keeps a
  // half-built title from being set.
  const { start_date, client_id, title } = query.data ?? {};
  // The day first: only that tells a renewal from its predecessor, and the end of a long name is cut off.
  useEditorTabTitle(
    client_id && joinFacts(formatCalendarDate(start_date, ''), nameOf(client_id), title),
  );

  // Called from inside `FirstVisitPanel`, which gets a function and not finished content, so the
  // panel decides when a tab is first built.
  function contentOf(id: (typeof TABS)[number], contract: ClientContract) {
    switch (id) {
      case 'overview':
        return <ContractOverviewTab contract={contract} onEdited={reportEdit} />;
      case 'goals':
        return <ContractGoalsTab contractId={contract.id} />;
      case 'custom':
        return <CustomFieldEditor entityType="client_contract" entityId={contract.id} />;
      case 'history':
        return <HistoryTab contract={contract} />;
    }
  }
  // Stands in for two cases: params without an id, and a read that yields no contract.
  const notFound = (
    <EmptyState
      icon="file-edit"
      className="py-12"
      title={t('contracts.detail.notFoundTitle')}
      description={t('contracts.detail.notFoundBody')}
    />
  );
  // This return has to stay below the hooks, because React needs the same hooks in every render.
  // `useContractDetail` is therefore also called without an id.
  if (!params.id) return notFound;
  // The key on the contract's id mounts header and tabs anew when another contract takes its
  // place, so input typed for one can't end up in the other. The selected tab survives that, since
  // its state lives outside.
  return (
    <ReadView read={query}>
      {(contract) =>
        contract ? (
          <div key={contract.id} className="flex flex-col gap-6 px-6 pt-2.5 pb-6">
            <ContractHeader contract={contract} />
            <TabStrip
              value={tab}
              onChange={setTab}
              tabs={TABS.map((id) => ({
                id,
                icon: ICONS[id],
                label: t(`contracts.detail.tabs.${id}`),
              }))}
            />
            {TABS.map((id) => (
              // Hidden, not unmounted: a goal half typed or a date refused is still there later.
              <div key={id} hidden={id !== tab}>
                <FirstVisitPanel active={id === tab}>
                  {() => contentOf(id, contract)}
                </FirstVisitPanel>
              </div>
            ))}
          </div>
        ) : (
          notFound
        )
      }
    </ReadView>
  );
}
