/*
 * Puts together a client's workspace: the header, the setup guide, the cockpit and the accordion
 * of panels for the chosen section. useClientPanels decides which panels there are, and
 * useWorkspaceNavigation holds the section, the focused panel and the handlers that the children
 * call. Sections are switched by hiding, not by unmounting, so that panels and overview keep their
 * state. In the overview the order is staged: a loading state until the workspace is prepared,
 * then the cockpit, and the panels once isBelowFold has turned false.
 */
import type { Person } from '@shared/people/person';
import { memo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { EmptyState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { useAiChatViewDetails } from '@/features/ai/hooks/use-ai-chat-view-details';
import { WORKSPACE_EMBEDS } from '@/features/registry';
import { useHasLostClient } from '@/hooks/use-assignment';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useClientPanelState, useClientPanels } from '@/hooks/use-client-panels';
import { ClientSetupActionContext } from '@/hooks/use-client-setup-intent';
import { useFirstScreenful } from '@/hooks/use-first-screenful';
import type { ClientPanelConfig } from '@/lib/client-panels';
import { isOpenByDefault, panelOrder, panelSections } from '@/lib/client-workspace-sections';
import { cn } from '@/lib/cn';
import { useIsNewClient } from '../../hooks/use-is-new-client';
import { useWorkspaceCommands } from '../../hooks/use-workspace-commands';
import { useWorkspaceNavigation } from '../../hooks/use-workspace-navigation';
import { useWorkspacePreparation } from '../../hooks/use-workspace-preparation';
import { ClientOnboardingGuide } from '../setup/client-onboarding-guide';
import { LostClient, NotCoached, useLostDrafts } from './client-access';
import { ClientHeader } from './client-header';
import { WorkspacePanel } from './workspace-panel';

/** Memoized: its page renders again at the start and end of every refresh of the profile. */
export const ClientWorkspace = memo(function ClientWorkspace({ client }: { client: Person }) {
  const { t } = useTranslation();
  const clientId = client.id;
  // canCoach counts only once isKnown is true; until then the code below neither treats the client
  // as not coached nor shows an empty section.
  const { panels, isKnown, canCoach, disabledClientFeatures } = useClientPanels(clientId);
  const openFlags = useClientPanelState(clientId, panels);
  const navigation = useWorkspaceNavigation(clientId, panels, isKnown);
  const { section } = navigation;
  useWorkspaceCommands(client, panels, navigation);
  // A panel whose feature is off for the client is still listed, with a banner, but its id is kept
  // from the setup guide, which then proposes no step for it.
  const isOff = (panel: ClientPanelConfig) =>
    disabledClientFeatures.has(panel.clientFeatureKey ?? '');
  // A panel may belong to several sections, so this asks whether the current one is among them.
  const inSection = (panelId: string) => panelSections(panelId).includes(section);
  const { cockpit: Cockpit } = WORKSPACE_EMBEDS;
  const { contract } = useWorkspaceContract(clientId);
  const isLost = useHasLostClient(clientId);
  useLostDrafts(clientId, isLost);
  // The two calls exclude each other: the first acts for a lost client, this one for a client who
  // is known not to be coached and isn't lost.
  useLostDrafts(clientId, isKnown && !canCoach && !isLost, true);
  // Gates the cockpit, and the guide where it stands above the cockpit. The panels are rendered
  // regardless, but in the overview they stay hidden for as long as isBelowFold holds.
  const isPrepared = useWorkspacePreparation(clientId);
  // The cockpit fills more than a screen.
  const isBelowFold = useFirstScreenful(isPrepared) && section === 'overview';
  useAiChatViewDetails('client', { contractId: contract?.id, section });
  const isNew = useIsNewClient(clientId, contract);
  // Wraps what belongs to the overview alone. In another section it is hidden by attribute and
  // stays where it is in the tree, so coming back doesn't build it anew.
  const inOverview = (content: ReactNode) => (
    // What takes the focus stops below the header, and below that of its days in the feed.
    <div hidden={section !== 'overview'} className="**:scroll-mt-[calc(var(--sticky-top)+40px)]">
      <FirstVisitPanel active={section === 'overview' && isKnown}>{() => content}</FirstVisitPanel>
    </div>
  );
  // Placed in one of two spots: above the cockpit for a new client, below the panels for others.
  // The conditions differ in isNew, so it never shows twice. The contract's id as key starts it
  // afresh when another contract is chosen.
  const guide = inOverview(
    <ClientOnboardingGuide
      key={contract?.id}
      clientId={clientId}
      contract={contract}
      panelIds={panels.flatMap((panel) => (isOff(panel) ? [] : panel.id))}
      canDecide={canCoach}
      isNew={isNew}
      onOpen={navigation.openSetupIntent}
    />,
  );

  // A panel is open if it is the focused one, else by its stored flag, else by its default: a
  // stored false stays closed, because ?? falls through only for a missing flag. Panels are sorted
  // into a copy for each section, and their ids as keys let React move the rows instead of
  // rebuilding them. The closing fallback asks inSection without isBelowFold, so panels that are
  // merely held back don't count as an empty section. A lost client takes precedence there over
  // canCoach.
  return (
    <div
      ref={navigation.pageRef}
      data-coach-tour-client={clientId}
      // The usual height of the header, which measures itself.
      // Taller than the screen from the start, so that no scrollbar narrows it when the rest arrives.
      className={cn('pb-8 [--sticky-top:98px]', isBelowFold && 'min-h-[calc(100%+1px)]')}
    >
      <ClientHeader
        client={client}
        section={section}
        onSelectSection={navigation.selectSection}
        onOpenNotes={panels.some(({ id }) => id === 'notes') ? navigation.openNotes : undefined}
      />
      {/* Isolated, so that nothing sticky inside rises above the header. */}
      <div className="isolate">
        {!isPrepared && section === 'overview' && <LoadingState />}
        {isNew && isPrepared && guide}
        {Cockpit &&
          isPrepared &&
          !isLost &&
          inOverview(
            <Cockpit
              clientId={clientId}
              onOpenPanel={navigation.openPanel}
              onOpenPlan={navigation.openPanel}
              pauseAutoPaging={navigation.isJumping}
            />,
          )}
        <ClientSetupActionContext value={navigation.setup}>
          {panels
            .toSorted((a, b) => panelOrder(a.id, section) - panelOrder(b.id, section))
            .map((panel) => (
              <WorkspacePanel
                key={panel.id}
                clientId={clientId}
                panel={panel}
                inSection={inSection(panel.id) && !isBelowFold}
                open={
                  navigation.focusedPanel === panel.id ||
                  (openFlags[panel.id] ?? isOpenByDefault(panel.id))
                }
                isFeatureOff={isOff(panel)}
                onToggle={navigation.togglePanel}
              />
            ))}
        </ClientSetupActionContext>
        {!isNew && !isBelowFold && (contract || canCoach) && guide}
        {isKnown &&
          !panels.some(({ id }) => inSection(id)) &&
          (isLost ? (
            <LostClient />
          ) : canCoach ? (
            <EmptyState
              icon="hourglass"
              title={t('clients.workspace.emptySection')}
              className="pt-16"
            />
          ) : (
            <NotCoached clientId={clientId} contract={contract} />
          ))}
      </div>
    </div>
  );
});
